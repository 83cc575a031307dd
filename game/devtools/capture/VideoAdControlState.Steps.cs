namespace Blastrix.VideoAd;

/// <summary>The steps that the sequences share. Each waiting step ends in the frame in which its condition comes true.</summary>
public partial class VideoAdControlState
{
    const float FollowSeconds = 2, SecondsBetweenBombs = 0.02f;

    [Authored] AudioSource _openSound;
    [Authored] Renderer[] _radarRenderers = [];

    Body Body => _physics.Required.Rigidbody!;
    Vector3 Place => Body.Position.XYZ();

    int Power
    {
        get => DefaultPlayerInventory.GetItemCount(BRIXPlayerHelper_Upgrade.PowerKey);
        set => DefaultPlayerInventory.SetItemCount(BRIXPlayerHelper_Upgrade.PowerKey, value, saveImmediately: false);
    }

    /// <summary>Waits until the unit is in the mine, and then for some frames.</summary>
    IEnumerator Released(int frames = 0)
    {
        while (!_baseGameState.Required.PlayerReleased) yield return null;
        for (; frames > 0; frames--) yield return null;
    }

    static IEnumerator Pressed(Key key)
    {
        while (!Keyboard.WasPressed(key)) yield return null;
    }

    static void Give(ItemKeyProvider item, int count) => DefaultPlayerInventory.AddItem(item, count, saveImmediately: false);
    void Select(ItemKeyProvider bomb) => Unit.SelectedBombKey = bomb;

    void GiveAndSelect(ItemKeyProvider bomb, int count)
    {
        Give(bomb, count);
        Select(bomb);
    }

    void SnapSkin() => Skin?.Status = ShellVisualPartsStatus.SnappedToMax;
    DS_BlastrixSkin? Skin => _playerShellDataset.Required.ActiveSkinInstance?.GetDataSet<DS_BlastrixSkin>();

    void Shake() => _impulseEvent.Raise(null, new(2));

    /// <summary>Keeps the object in front of the unit for two seconds.</summary>
    void Follow(Transform shown) => this.DoWhileTimerTicking(new Timer(FollowSeconds), _ => shown.Position = Place with { Z = -0.1f });

    void Flourish(SceneObject effect)
    {
        Shake();
        effect.SetActive(true);
        Follow(effect.transform);
    }

    /// <summary>Lets the object appear with a bounce.</summary>
    static void PopIn(SceneObject shown)
    {
        shown.SetActive(true);
        shown.transform.LocalScale = Vector3.Zero;
        shown.transform.ScaleTo(1, 0.5f).Eased(Ease.OutBack);
    }

    void OnEntered(Collider other, IActor? actor) => _wasEntered = true;

    bool _wasEntered;

    /// <summary>Waits until something passes the filter, or for the key as well. An earlier filter also ends the wait.</summary>
    IEnumerator Triggered(Trigger2DFilter area, Key orKey = Key.None)
    {
        _wasEntered = false;
        area.Register(OnEntered);
        while (!_wasEntered && (orKey == Key.None || !Keyboard.WasPressed(orKey))) yield return null;
    }

    /// <summary>
    /// Sets off the bombs one by one, from the lowest to the highest, with the camera on the latest. Then it returns to the unit.
    /// </summary>
    static IEnumerator Cascade(Actor[] bombs, RigCamera camera)
    {
        Array.Sort(bombs, (a, b) => a.transform.Position.Y.CompareTo(b.transform.Position.Y));
        foreach (var bomb in bombs) bomb.GetComponent<Body>()!.Type = BodyType.Dynamic;
        foreach (var bomb in bombs)
        {
            bomb.InitializeIfNot();
            bomb.BeginIfNot();
            camera.Follow = bomb.transform;
            yield return Wait.Seconds(SecondsBetweenBombs);
        }
        camera.Follow = BRIXPlayerHelper_Blastrix.MovementTransform;
    }
}
