using System.Globalization;

namespace Blastrix;

/// <summary>
/// Says over the unit what it has just collected, if the player doesn't know the thing yet. Pieces that come close together
/// are counted in one text.
/// </summary>
public class State_ControlFloatingTerrainSpawnedItemTexts : MineResourceEventListenState
{
    const int FramesPerCollect = 15;
    /// <summary>A text that follows another one within this time stands below it, since that has already risen.</summary>
    const float RowSeconds = 1, RowHeight = 0.36f;
    const int MostRows = 4;
    /// <summary>In front of the unit and all around it.</summary>
    static readonly Vector3 nearer = new(0, 0, -1.11f);

    /// <summary>What is still being counted, and how long for.</summary>
    struct Text
    {
        public string Name;
        public int Amount, Frames;
        public Vector3 Position;
    }

    [Authored, Resolved] DSGetter<DS_ItemDiscoveryGlobalPersistent> _itemDiscovery = DSGetter<DS_ItemDiscoveryGlobalPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<IRigidbodyDataset2D> _playerRigidbody = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _representationKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] SceneObject _floatingScoreTextBlueprint = null!;
    [Authored] float _textOffset = 1;
    /// <summary>Of the collected item.</summary>
    [Authored] DSVarGetter<string> _resourceName = new();
    readonly List<Text> buffered = [];
    Transform _playerTransform = null!;
    bool isDraining;
    int row;
    float lastShownAt = float.MinValue;
    Vector3 firstRow;

    Vector3 AboveUnit => _playerTransform.Position + _textOffset * Vector3.UnitY + nearer;

    protected override void OnEnter()
    {
        base.OnEnter();
        _playerTransform = _playerRigidbody.Required.Rigidbody!.transform;
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        isDraining = false;
    }

    protected override void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (_itemDiscovery.Required.IsItemDiscovered(collectArgs.CollectedItemKey)) return;
        var name = _resourceName.Get(_representationKeeper.Required[collectArgs.CollectedItemKey.Key])!.Value;
        var place = buffered.FindIndex(text => text.Name == name);
        if (place < 0)
        {
            place = buffered.Count;
            buffered.Add(new() { Name = name });
        }
        var text = buffered[place];
        text.Amount += collectArgs.Count;
        text.Frames += FramesPerCollect;
        text.Position = AboveUnit;
        buffered[place] = text;
        if (!isDraining) StartRoutine(Drain());
    }

    IEnumerator Drain()
    {
        isDraining = true;
        while (buffered.Count > 0)
        {
            for (var i = 0; i < buffered.Count; i++)
            {
                var text = buffered[i];
                text.Frames--;
                buffered[i] = text;
                if (text.Frames >= 1) continue;
                buffered.RemoveAt(i--);
                row = Clock.Now - lastShownAt < RowSeconds ? (row + 1) % MostRows : 0;
                lastShownAt = Clock.Now;
                // The unit may have fallen on.
                if (row == 0) firstRow = AboveUnit is var above && above.Y < text.Position.Y ? above : text.Position;
                GOPool!.Retrieve(_floatingScoreTextBlueprint)!.GetComponent<FloatingScoreText>()!
                    .SetTextAndPlay(firstRow - row * RowHeight * Vector3.UnitY, text.Name + "+" + text.Amount.ToString(CultureInfo.InvariantCulture));
            }
            yield return null;
        }
        isDraining = false;
    }
}
