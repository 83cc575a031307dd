namespace Blastrix;

/// <summary>Gives a rival the name of an opponent from the player database. No two rivals on a map have the same one.</summary>
public class RivalName : ActorBehaviour
{
    [Authored] WorldText _text;
    [Authored] Vector3 _offset;

    protected override void OnActorBegin()
    {
        base.OnActorBegin();
        var opponents = DS_FakePlayerDBPersistent.GlobalSingle.FakePlayerSampleCache;
        var others = Objects.FindAll<RivalName>().Select(rival => rival._text.Text).ToHashSet();
        for (var tries = 0; tries < 20; tries++)
        {
            var opponent = opponents[Chance.Cosmetic.Next(opponents.Count)];
            GlobalServices.GetService<IPlayerDBService>().RequestFillFakePlayerInfo(opponent);
            _text.Text = opponent.ShownName;
            if (!others.Contains(opponent.ShownName)) break;
        }
        // It doesn't turn with the unit.
        _text.transform.SetParent(null);
        RegisterUpdate(UpdateMode.LateUpdate, Follow);
    }

    void Follow()
    {
        _text.transform.SetPositionAndRotation(Actor.MovementTransform.Position + _offset, Quaternion.Identity);
        _text.enabled = !PlayArea.IsCovered; // the name would stick out behind a panel
    }
}
