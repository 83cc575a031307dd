namespace Backend;

/// <summary>Why the backend refused a call. The numbers are the statuses with which the server answers.</summary>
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

/// <summary>A call that the backend refused. The message can be shown to the player.</summary>
public sealed class BackendException(Refusal refusal, string message) : Exception(message)
{
    public Refusal Refusal { get; } = refusal;
}
