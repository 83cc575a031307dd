namespace Blastrix;

/// <summary>The content of a level of the pass that depends on its own mission.</summary>
[Toolkit]
public class DS_BattlePassItem : DataSet
{
    public SceneObject? DisplayBlueprint;
    public string ItemID = "";
    public ItemKeyProviderCountPack[] Rewards = [];
    public IMission? BattlePassMission;
    [Authored] bool _canUnlock;

    public event Action<IActor, bool, bool>? onCanUnlockChanged;

    public bool CanUnlock { get => _canUnlock; set => Change(ref _canUnlock, value, onCanUnlockChanged); }
}

/// <summary>The widgets that show such a level.</summary>
[Toolkit]
public class DS_DisplayBattlePassLevelReward : DataSet
{
    public Label? MissionText { get; set; }
    public Image[] Icons { get; set; } = [];
    public Label[] ItemCountTexts { get; set; } = [];
}

[Toolkit]
public class MNF_DisplayBattlePassLevelReward : MBDataSetManifest
{
    [Authored] DSInstaller<DS_DisplayBattlePassLevelReward> _displayLevelReward = new();

    public override void OnInstallManifestData(IActor? actor) => _displayLevelReward.InstallField(actor);
}
