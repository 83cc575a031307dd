namespace Blastrix;

/// <summary>Makes pooled young jump out of their eggs, and removes the remaining ones on exit.</summary>
public class State_HatchBrood : MonoStateComponent
{
    [Authored] SceneObject _young;
    [Authored] int _count = 3;
    [Authored] float _jumpSpeed = 4;
    readonly List<IActor> _hatched = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        for (var i = 0; i < _count; i++) Hatch();
    }

    protected override void OnExit()
    {
        base.OnExit();
        while (_hatched is [.., var young]) young.StopIfNot();
    }

    void Hatch()
    {
        var young = GOPool!.Retrieve(_young, transform.Position, Quaternion.Identity)!.GetComponent<IActor>()!;
        _hatched.Add(young);
        young.onActorStop += OnStopped;
        young.InitializeIfNot();
        young.BeginIfNot();
        young.MovementTransform.GetComponent<Body>().SetVelocity(new Vector2(Chance.Range(-0.7f, 0.7f), 1) * _jumpSpeed);
    }

    // The young is pooled and may soon belong to other eggs.
    void OnStopped(IActor young)
    {
        young.onActorStop -= OnStopped;
        _hatched.Remove(young);
    }
}
