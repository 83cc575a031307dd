namespace Norvane;

/// <summary>The language of the game, and its requirements for texts.</summary>
public interface ILocalizationSingleton
{
    string ActiveLanguage { get; }
    bool IsMultiLanguageEnabled { get; }
    /// <summary>True for scripts that are hard to read in bold type.</summary>
    bool ForbidBoldText { get; }
    /// <summary>Returns the text with this key, with the arguments inserted. A text that is not a key is returned as it is.</summary>
    string GetTranslation(string text, params object[] arguments);
}

[Toolkit]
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
