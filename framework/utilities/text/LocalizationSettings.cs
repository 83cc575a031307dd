namespace Norvane;

/// <summary>The language of the game and what it asks of its texts.</summary>
public interface ILocalizationSingleton
{
    string ActiveLanguage { get; }
    bool IsMultiLanguageEnabled { get; }
    /// <summary>For scripts that bold type makes hard to read.</summary>
    bool ForbidBoldText { get; }
    /// <summary>The text of that key, with the arguments in its places; a text that is no key stands for itself.</summary>
    string GetTranslation(string text, params object[] arguments);
}

public class LocalizationSettings : Component, ILocalizationSingleton
{
    [Authored] string _activeLanguage = "English";
    [Authored] bool _isMultiLanguageEnabled;
    [Authored] bool _forbidBoldText;

    public string ActiveLanguage => _activeLanguage;
    public bool IsMultiLanguageEnabled => _isMultiLanguageEnabled;
    public bool ForbidBoldText => _forbidBoldText;

    public string GetTranslation(string text, params object[] arguments)
    {
        var translation = TD.TryGet(text, out var found) ? found : text;
        return arguments.Length == 0 ? translation : string.Format(translation, arguments);
    }
}
