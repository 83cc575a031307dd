namespace Blastrix;

/// <summary>
/// Keeps a pooled enemy at a place on the map while that place is active. A killed enemy stays away until the map is reset; that is saved
/// together with the kill's reward.
/// </summary>
public class State_EnemyPost : MonoStateComponent, IResetWithMap
{
    [Authored] SceneObject _enemy;
    /// <summary>Is activated by the kill, and deactivated when the player leaves the place. Later visits leave it inactive.</summary>
    [Authored] SceneObject? _victory;
    [Authored, Resolved] DSVarGetter<bool> _isKilled = new();
    [Authored] EventField<ResetMapRequestArgs> _onResetMap = new();

    IAttributeModificationHandler? _health;

    /// <summary>The enemy, until it has stopped.</summary>
    public IActor? Enemy { get; private set; }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onResetMap, OnResetMap);
        if (!_isKilled.Value) Spawn();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Enemy?.StopIfNot();
        _victory?.SetActive(false);
    }

    void Spawn()
    {
        Enemy = GOPool!.Retrieve(_enemy, transform.Position, Quaternion.Identity)!.GetComponent<IActor>()!;
        Enemy.InitializeIfNot();
        Enemy.BeginIfNot();
        Enemy.onActorStop += OnEnemyStopped;
        // The enemy pays its reward on the same event. Subscribe after it has begun, so that the kill is saved after the payment.
        _health = Enemy.GetDataSet<IAttributeModificationHandler>();
        _health.onModificationAppliedOrRemoved += OnHealthChanged;
    }

    void OnEnemyStopped(IActor enemy)
    {
        enemy.onActorStop -= OnEnemyStopped;
        _health!.onModificationAppliedOrRemoved -= OnHealthChanged;
        Enemy = null;
    }

    void OnHealthChanged(AttributeModificationArgs args, AttributeChange change)
    {
        if (!change.IsLethal) return;
        SetKilled(true);
        DefaultPlayerInventory.Data.SaveData(null);
        _victory?.SetActive(true);
    }

    void OnResetMap(EventArgs _, ResetMapRequestArgs request) => ResetWithMap();

    public void ResetWithMap()
    {
        Enemy?.StopIfNot();
        SetKilled(false);
        Spawn();
    }

    void SetKilled(bool isKilled)
    {
        _isKilled.Value = isKilled;
        Actor.SaveContextData();
    }
}
