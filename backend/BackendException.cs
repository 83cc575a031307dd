namespace Backend;

/// <summary>The reason why the backend refused a call. The values are the HTTP status codes of the server's response.</summary>
public enum Refusal
{
    Malformed = 400,
    NotSignedIn = 401,
    Forbidden = 403,
    Missing = 404,
    Conflict = 409,
    TooLarge = 413,
    TooOften = 429,
}

/// <summary>Thrown for refused calls. The message can be shown to the player.</summary>
public sealed class BackendException(Refusal refusal, string message) : Exception(message)
{
    public Refusal Refusal { get; } = refusal;
}
