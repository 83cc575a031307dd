namespace Blastrix;

/// <summary>The cart in which the miner collects the gold from the guarded room.</summary>
public class GoldCart : Component
{
    [Authored] List<SceneObject> _lumps = [];
    [Authored] ParticleSystem _sparks;
    [Authored] AudioSource _audioSource;
    [Authored] AudioClip _sound;
    [Authored] AudioClip _fanfare;
    [Authored] ParticleSystem _confetti;
    [Authored] List<WorldText> _signs = [];
    /// <summary>What the signs say once the cart is full.</summary>
    [Authored] string _praise = "";
    int _count;

    public bool IsFull => _count == _lumps.Count;

    public void Add()
    {
        _lumps[_count++].SetActive(true);
        _sparks.Restart();
        _audioSource.PlayOneShot(IsFull ? _fanfare : _sound);
        if (!IsFull) return;
        _confetti.Restart();
        foreach (var sign in _signs) sign.Text = _praise;
    }
}

/// <summary>
/// Lets the actor take gold out of an open chest and bring it to the cart. It has a tag on the way. Whoever removes the tag has taken the
/// gold back.
/// </summary>
public class State_CarryGold : MonoStateComponent
{
    /// <summary>How close it must come, and how far it must go away before there is gold in the chest again.</summary>
    const float Reach = 1.4f, Distance = 3.5f;

    /// <summary>The groups of the chest, which only exists while it is open, and of the cart.</summary>
    [Authored] GenericKey _chestGroup;
    [Authored] GenericKey _cartGroup;
    [Authored] GenericKey _loadedTag;
    /// <summary>The actor gets this tag for a full cart.</summary>
    [Authored] GenericKey _rewardTag;
    bool _isChestEmpty;

    protected override void OnEnter()
    {
        base.OnEnter();
        _isChestEmpty = false;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        var cart = Find(_cartGroup)!.GetComponent<GoldCart>()!;
        var isLoaded = Actor.ContainsTag(_loadedTag.ID);
        if (isLoaded && IsWithin(Reach, cart.transform))
        {
            Actor.RemoveTag(_loadedTag.ID);
            cart.Add();
            if (cart.IsFull) Actor.AddTag(_rewardTag.ID);
        }
        if (Find(_chestGroup)?.transform.Find("Gold") is not { } gold) return;
        if (!_isChestEmpty && IsWithin(Reach, gold))
        {
            _isChestEmpty = true;
            Actor.AddTag(_loadedTag.ID);
        }
        else if (!isLoaded && !cart.IsFull && !IsWithin(Distance, gold)) _isChestEmpty = false;
        gold.sceneObject.SetActive(!_isChestEmpty);
    }

    static IActor? Find(GenericKey group) => ActorUtility.GetGlobalList(group.ID) is [var first, ..] ? first : null;

    bool IsWithin(float distance, Transform place) => Vector3.Distance(place.Position.WithY(0), Actor.transform.Position.WithY(0)) < distance;
}
