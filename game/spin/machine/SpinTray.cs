/*
 * Shows collected prizes on their way from the reels to the counters. State_SpinItemCollectEffect
 * sends icons off for a single prize. State_SpinTray listens to the inventory of collected prizes
 * and places a pooled display for an item that is new there. State_SpinContainerDisplay keeps the
 * count of one such item until the tray raises the spin-end event for it, and then sends a few
 * icons to the counter. The tray deletes the item's inventory entry only after raising that event,
 * and the display relies on this order.
 */
namespace Blastrix;

/// <summary>Flies the icons of a collected prize from the reels to the item's counter.</summary>
public class State_SpinItemCollectEffect : MonoStateComponent
{
    const int MaxItems = 10, ExtraIcons = 10;

    [Authored, Resolved] DSGetter<DS_SpinItemDisplay> _spinItemDisplay = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_spinItemDisplay.Required.GivenItemCountPack is { } given)
        {
            // The number of icons is only loosely tied to the count: a prize of 1 asks for a range
            // of 1 to 11, a prize of 250 for 10 to 20.
            var icons = Math.Clamp(given.Count, 1, MaxItems);
            GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
            {
                ItemFlowArgs = new()
                {
                    GivenItems = [given], // the counter counts up by all of them
                    SpawnCountRange = new(icons, icons + ExtraIcons),
                    SpawnPositionRandomnessForAxises = new(5),
                    DestinationPositionRandomnessForAxises = new(5),
                },
                MovementArgs = new()
                {
                    InitialDelay = 0.25f,
                    SplineType = CurveMotionSplineType.CurvedSpline,
                    ScaleType = CurveMotionScaleType.SmallAtBeginAndEnd,
                    LeanType = CurveMotionSplineLeanType.LeanToLeft,
                    SpawnTransform = transform,
                },
            });
        }
        FinishIfNot();
    }
}

/// <summary>Shows what the player has won since the machine was opened.</summary>
public class State_SpinTray : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _spinInventory = new();
    [Authored] SceneObject _blueprint;
    [Authored] Transform _spawnPoint;
    /// <summary>How many prizes fit. For one more, the oldest one disappears.</summary>
    [Authored] int _room = 3;
    [Authored] EventField _spinEnd = new();
    /// <summary>
    /// In order of arrival, so place 0 is the oldest. An item has at most one display here, because
    /// OnItemAdded skips items that are already counted.
    /// </summary>
    readonly List<(IActor Display, string ItemKey)> _displays = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        var inventory = _spinInventory.Required;
        inventory.onItemAdded += OnItemAdded;
        UntilExit(() =>
        {
            inventory.onItemAdded -= OnItemAdded;
            EndAll();
        });
    }

    void OnItemAdded(string itemKey, int addedCount)
    {
        // The count already includes what was added. If 3 are added to 2, then 5 is more than 3,
        // and the existing display counts on by itself. If 3 are the first, 3 is not more than 3,
        // and a new display is needed.
        if (_spinInventory.Required.GetItemCount(itemKey) > addedCount) return;
        if (!HInventoryExtensions.TryGetItemKeyProviderFromItemKey(itemKey, out var item)) return;
        if (_displays.Count == _room) End(0);

        var instance = GOPool!.Retrieve(_blueprint)!;
        instance.transform.SetParent(_spawnPoint);
        (instance.transform.LocalPosition, instance.transform.LocalRotation) = (default, Quaternion.Identity);
        var display = instance.GetComponent<IActor>()!;
        display.UserActor = Actor;
        display.InitializeIfNot();
        // The item has to be set after the data is initialized and before the display begins,
        // because State_SpinContainerDisplay reads it on entry.
        display.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        display.BeginIfNot();
        _displays.Add((display, itemKey));
    }

    void EndAll()
    {
        while (_displays.Count > 0) End(0);
    }

    /// <summary>
    /// Takes the display off the list and tells it to finish, if it is still alive. Only then is
    /// the entry deleted: a display that was still listening would count down to 0 and have no
    /// icons left to send. Deleting the entry also makes the next win of this item count as new.
    /// </summary>
    void End(int place)
    {
        var (display, itemKey) = _displays[place];
        _displays.RemoveAt(place);
        if (display.IsAlive()) _spinEnd.Raise(display);
        _spinInventory.Required.DeleteItemEntry(itemKey, false);
    }
}

/// <summary>
/// Counts one of the collected prizes. What is still counted at the end of the session flies to the item's counter on the screen.
/// </summary>
public class State_SpinContainerDisplay : MonoStateComponent
{
    const int MaxIcons = 4;
    const float Spread = 50;

    [Authored, Resolved] DSGetter<ItemDisplayBaseElementsDataset> _baseElement = new();
    [Authored, Resolved] DSGetter<DS_ImagesArray> _icons = new();
    [Authored, Resolved] DSGetter<DS_Canvas> _canvasDataset = DSGetter<DS_Canvas>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _spinInventory = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] EventField _spinEnd = new();
    [Authored] SceneObject _iconGO;
    int _count;
    /// <summary>
    /// True between entry and the spin-end event or the exit, whichever comes first. It keeps
    /// SpinEnd from starting a second flight and the handler from being removed twice.
    /// </summary>
    bool _isListening;

    protected override void OnEnter()
    {
        base.OnEnter();
        // A reused display may come with another scale, and the punch should start from one.
        Actor.transform.LocalScale = Vector3.One;
        ShowCount();
        _spinInventory.Required.RegisterItemChange(_itemKey.Value.Key, OnCountChanged);
        _isListening = true;
        RegisterToEventField(_spinEnd, SpinEnd);
        _baseElement.Required.DisplayContainer!.sceneObject.SetActive(true);
        Actor.transform.PunchScale(new(0.25f), 0.4f, 4);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopListening();
    }

    void SpinEnd(EventArgs args)
    {
        if (!_isListening) return;
        // Freezes _count at its last value, since the tray deletes the inventory entry right after
        // this event. FlyRoutine still needs the number.
        StopListening();
        _baseElement.Required.DisplayContainer!.sceneObject.SetActive(false);
        // When the game closes or the map changes, the counters may already be gone.
        if (!GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets))
        {
            Actor.StopIfNot();
            return;
        }
        // Keeps its place on the screen but no longer hangs below the tray's spawn point, so it
        // can outlast the tray while the icons are sent.
        Actor.transform.SetParent(targets.DefaultTransform, true);
        StartRoutine(FlyRoutine(targets));
    }

    void StopListening()
    {
        if (!_isListening) return;
        _isListening = false;
        _spinInventory.Required.UnregisterItemChange(_itemKey.Value.Key, OnCountChanged);
    }

    void OnCountChanged(string key, int oldCount, int newCount) => ShowCount();

    void ShowCount()
    {
        _count = _spinInventory.Required.GetItemCount(_itemKey.Value);
        _baseElement.Required.CountText!.Text = _count.ToString();
    }

    IEnumerator FlyRoutine(DS_ItemFlyTransforms targets)
    {
        for (var i = 0; i < 5; i++) yield return Wait.Frame;
        var canvas = _canvasDataset.Required.CanvasRect;
        var target = targets.GetFlyTransformForItemKey(_itemKey.Value);
        // Draws a random number up to MaxIcons, capped by the count. With 2 prizes, at most 2
        // icons fly; with 0, none do and the actor stops right away.
        for (var left = Math.Min(Chance.Range(1, MaxIcons + 1), _count); left > 0; left--)
        {
            var icon = GOPool!.Retrieve(_iconGO)!;
            var rect = (RectTransform)icon.transform;
            rect.SetParent(targets.DefaultTransform);
            rect.Position = Actor.transform.Position;
            rect.AnchoredPosition += new Vector2(Chance.Range(-Spread, Spread), Chance.Range(-Spread, Spread));
            // The target is passed as a function, so its position can be read again during the
            // flight if the counter moves.
            icon.GetComponent<SpinContainerFlying>()!
                .Move(() => canvas.InverseTransformPoint(target.Position), _icons.Required.Images[0].Sprite!, null);
            yield return Wait.Seconds(Chance.Range(0.35f, 0.75f));
        }
        // The icons hang below the default transform and not below this actor, so they aren't its
        // children when it stops.
        Actor.StopIfNot();
    }
}
