/*
 * Manifests that install authored datasets when an actor's manifest data is installed: one holds
 * an animation curve, the other a dictionary of textures by integer key. The curve goes to the
 * given actor, while the texture index goes either there or, by its flag, into the global scope.
 */
namespace Blastrix;

/// <summary>How pressure reduces an attribute.</summary>
[Toolkit]
public class PressureDecrementManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<RefVar<AnimationCurve>> _pressureDecrement = new();

    public AnimationCurve AnimationCurve => _pressureDecrement.DataSet!.Value;

    public override void OnInstallManifestData(IActor? actor) => _pressureDecrement.InstallField(actor);
}

/// <summary>Textures by index.</summary>
[Toolkit]
public class TextureIndexDataset : DataSet
{
    public IntTextureDictionary TextureIDs = [];
}

[Toolkit]
public class IntTextureDictionary : EngineSerializedDictionary<int, Texture>;

[Toolkit]
public class TextureIndexManifest : MBDataSetManifest
{
    [Authored] bool _isGlobal = true;
    [Authored, Inlined] DSInstaller<TextureIndexDataset> _textureIndex = new();

    /// <summary>
    /// A null actor stands for the global scope here.
    /// </summary>
    public override void OnInstallManifestData(IActor? actor) => _textureIndex.InstallField(_isGlobal ? null : actor);
    /// <summary>
    /// Must follow the same flag as the installation, so that a dataset installed on an actor is
    /// not listed as a global one.
    /// </summary>
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => _isGlobal ? [_textureIndex] : [];
}
