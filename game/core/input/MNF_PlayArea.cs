namespace Blastrix;

/// <summary>Publishes the part of the screen that takes the player's fingers.</summary>
public class MNF_PlayArea : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<RefVar<PointerDownUpBehaviour>> _pointer = new();

    public override void OnInstallManifestData(IActor? actor) => _pointer.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_pointer];
}
