namespace Blastrix;

/// <summary>How an item shows that it was collected.</summary>
public class DS_BlastrixCollectedItemCommon : DataSet
{
    /// <summary>Its card on the panel at the end of a run.</summary>
    public LoadableReferenceHandlerSceneObject EndGamePanelDisplayBlueprint = new();
    /// <summary>Its place in the cargo list during a run.</summary>
    public LoadableReferenceHandlerSceneObject InGameInventoryDisplayBlueprint = new();
    /// <summary>What flies from the ground to the cargo counter.</summary>
    public SceneObject? InGameCollectedCargoFlyingBlueprint;
}

/// <summary>A text of an item, written as its key.</summary>
public class DS_LocalizedString : DataSet
{
    [Authored] string _localizedString = "";

    /// <summary>In the language of the game.</summary>
    public string LocalizedString => SingletonInstance<ILocalizationSingleton>.Instance?.GetTranslation(_localizedString) ?? _localizedString;
}
