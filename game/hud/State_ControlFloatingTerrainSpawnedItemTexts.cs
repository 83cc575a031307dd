using System.Globalization;

namespace Blastrix;

/// <summary>
/// Shows the names of collected items over the unit, if they are new to the player. Several pieces in a short time are combined in one
/// text.
/// </summary>
public class State_ControlFloatingTerrainSpawnedItemTexts : MineResourceEventListenState
{
    const int FramesPerCollect = 15;
    /// <summary>A text that follows within this time is placed lower, because the previous one has already moved up.</summary>
    const float RowSeconds = 1, RowHeight = 0.36f;
    const int MaxRows = 4;
    /// <summary>In front of the unit and its effects.</summary>
    static readonly Vector3 _nearer = new(0, 0, -1.11f);

    /// <summary>A text that is still being counted up, and the remaining time for that.</summary>
    struct Text
    {
        public string Name;
        public int Amount, Frames;
        public Vector3 Position;
    }

    [Authored, Resolved]
    DSGetter<DS_ItemDiscoveryGlobalPersistent> _itemDiscovery = DSGetter<DS_ItemDiscoveryGlobalPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<IRigidbodyDataset2D> _playerRigidbody = new();
    [Authored, Resolved]
    DSGetter<InventoryRepresentationKeeper> _representationKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] SceneObject _floatingScoreTextBlueprint;
    [Authored] float _textOffset = 1;
    /// <summary>Resolved on the collected item.</summary>
    [Authored] DSVarGetter<string> _resourceName = new();
    readonly List<Text> _buffered = [];
    Transform _playerTransform = null!;
    bool _isDraining;
    int _row;
    float _lastShownAt = float.MinValue;
    Vector3 _firstRow;

    Vector3 AboveUnit => _playerTransform.Position + _textOffset * Vector3.UnitY + _nearer;

    protected override void OnEnter()
    {
        base.OnEnter();
        _playerTransform = _playerRigidbody.Required.Rigidbody!.transform;
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _isDraining = false;
    }

    protected override void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (_itemDiscovery.Required.IsItemDiscovered(collectArgs.CollectedItemKey)) return;
        var name = _resourceName.Get(_representationKeeper.Required[collectArgs.CollectedItemKey.Key])!.Value;
        var place = _buffered.FindIndex(text => text.Name == name);
        if (place < 0)
        {
            place = _buffered.Count;
            _buffered.Add(new() { Name = name });
        }
        var text = _buffered[place];
        text.Amount += collectArgs.Count;
        text.Frames += FramesPerCollect;
        text.Position = AboveUnit;
        _buffered[place] = text;
        if (!_isDraining) StartRoutine(Drain());
    }

    IEnumerator Drain()
    {
        _isDraining = true;
        while (_buffered.Count > 0)
        {
            for (var i = 0; i < _buffered.Count; i++)
            {
                var text = _buffered[i];
                text.Frames--;
                _buffered[i] = text;
                if (text.Frames >= 1) continue;
                _buffered.RemoveAt(i--);
                _row = Clock.Now - _lastShownAt < RowSeconds ? (_row + 1) % MaxRows : 0;
                _lastShownAt = Clock.Now;
                if (_row == 0) _firstRow = text.Position;
                GOPool!.Retrieve(_floatingScoreTextBlueprint)!.GetComponent<FloatingScoreText>()!
                    .SetTextAndPlay(_firstRow - _row * RowHeight * Vector3.UnitY,
                        text.Name + "+" + text.Amount.ToString(CultureInfo.InvariantCulture));
            }
            yield return null;
        }
        _isDraining = false;
    }
}
