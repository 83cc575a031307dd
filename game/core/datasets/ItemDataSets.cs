namespace Blastrix;

/// <summary>The blueprints that show an item as collected.</summary>
public class DS_BlastrixCollectedItemCommon : DataSet
{
    /// <summary>Its card on the panel at the end of a run.</summary>
    public LoadableReferenceHandlerSceneObject EndGamePanelDisplayBlueprint = new();
    /// <summary>Its entry in the cargo list during a run.</summary>
    public LoadableReferenceHandlerSceneObject InGameInventoryDisplayBlueprint = new();
    /// <summary>The icon that flies from the ground to the cargo counter.</summary>
    public SceneObject? InGameCollectedCargoFlyingBlueprint;
}

/// <summary>A localized text of an item, stored as its key.</summary>
public class DS_LocalizedString : DataSet
{
    [Authored] string _localizedString = "";

    /// <summary>The text in the current language.</summary>
    public string LocalizedString =>
        SingletonInstance<ILocalizationSingleton>.Instance?.GetTranslation(_localizedString) ?? _localizedString;
}
