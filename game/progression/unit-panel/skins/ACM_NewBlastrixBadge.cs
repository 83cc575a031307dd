namespace Blastrix;

/// <summary>
/// Shows a badge on the card of a new skin. The skin is no longer new after the badge was visible or the skin was selected.
/// </summary>
public class ACM_NewBlastrixBadge : ActorBehaviour
{
    [Authored] DSVarGetter<string> _displayedBlastrix = DSVarGetter<string>.SingleGlobal();
    [Authored] RectTransform _badgeSceneObject;
    ScrollList? _scrollRect;
    ItemKeyProvider _itemKey = null!;
    DS_PlayerShellSkinLogicPersistent _playerShellSkinLogicPersistent = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _displayedBlastrix.Get(Actor);
        _itemKey = Actor.GetVariable<ItemKeyProvider>().Value;
        _playerShellSkinLogicPersistent = GlobalDataSets.GetDataSet<DS_PlayerShellSkinLogicPersistent>();
        _scrollRect = GetComponentInParent<ScrollList>();

        var isNew = _scrollRect is not null && _playerShellSkinLogicPersistent.BlastrixSkinNotifications.Contains(_itemKey.Key);
        _badgeSceneObject.sceneObject.SetActive(isNew);
        if (!isNew) return;
        Log.Info($"ShellSkinNotifications: {_itemKey.Key} is already in the list");
        _displayedBlastrix.onValueChanged += OnDisplayedChanged;
        RegisterUpdate(UpdateMode.Update, CheckIfSeen);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _displayedBlastrix.onValueChanged -= OnDisplayedChanged;
        if (_badgeSceneObject.IsAlive()) _badgeSceneObject.sceneObject.SetActive(false);
    }

    void CheckIfSeen()
    {
        var viewport = (RectTransform)_scrollRect!.transform;
        if (_badgeSceneObject.RectIn(viewport).Overlaps(viewport.Rect)) Consume();
    }

    void OnDisplayedChanged(IDataSetContext? context, string oldSkin, string skin)
    {
        if (skin != _itemKey.Key) return;
        _badgeSceneObject.sceneObject.SetActive(false);
        Consume();
    }

    void Consume()
    {
        UnregisterUpdate(UpdateMode.Update, CheckIfSeen);
        _playerShellSkinLogicPersistent.RemoveBlastrixNotification(_itemKey.Key);
    }
}
