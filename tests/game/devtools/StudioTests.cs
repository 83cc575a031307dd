using System.Numerics;
using Blastrix.VideoAd;
using Engine;

namespace Blastrix.Tests;

/// <summary>The sequences of the capture studio, with their cues from the keyboard.</summary>
public sealed class StudioTests : GameStart
{
    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static int Power => DefaultPlayerInventory.GetItemCount(BRIXPlayerHelper_Upgrade.PowerKey);
    static ItemKeyProvider? Selected => Unit.GetDataSet<DS_Blastrix>().SelectedBombKey;
    static SceneObject Shown(string name) => Objects.FindAll<SpriteRenderer>().Find(found => found.name == name)!.sceneObject;

    void Film(StudioSequence sequence)
    {
        if (game is null)
        {
            Start();
            Play("state Release");
        }
        Play($"film {sequence}\nwait 0.5");
    }

    [Fact]
    public void A_key_that_is_held_gives_only_one_cue()
    {
        Film(StudioSequence.Ad5);
        Assert.Equal(10, Power);
        Play("down Space\nwait 0.5");
        Assert.Equal((24, "DefaultBomb"), (Power, Selected!.name));
        Play("up Space\ntap Space\nwait 3 frames");
        Assert.Equal((27, "TripleExplosion"), (Power, Selected!.name));
    }

    [Fact]
    public void Every_sequence_plays_to_its_end_and_leaves_a_whole_set()
    {
        foreach (var sequence in Enum.GetValues<StudioSequence>())
        {
            Film(sequence);
            Play("tap Space\nwait 0.2\ntap Space\nwait 0.2\ntap X\ntap T\ndown Space\nwait 0.5\nup Space\nwait 0.5");
        }
        Film(StudioSequence.Ad25);
        Assert.Equal(BodyType.Dynamic, Unit.GetDataSet<BasePhysicsDataSet>().Rigidbody!.Type);
    }

    [Fact]
    public void The_default_bomb_never_runs_out_and_counters_hear_the_right_count_last()
    {
        Film(StudioSequence.Ad25);
        var bomb = BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb!;
        bomb.SetToDefaultInventory(5);
        game.Frames(2);
        var count = bomb.GetCountInDefaultInventory();
        var heard = new List<int>();
        DefaultPlayerInventory.onItemChanged += (key, now) => { if (key == bomb.Key) heard.Add(now); };
        bomb.RemoveFromDefaultInventory(1);
        game.Frames(2);
        Assert.Equal([count - 1, count], heard);
    }

    [Fact]
    public void A_blast_breaks_the_nearest_egg_within_its_reach()
    {
        Film(StudioSequence.Ad16);
        Play("tap Space\nwait 0.1\ntap Space\nwait 2.2");
        var eggs = new[] { "First", "Second", "Third" }.Select(Shown).ToArray();
        Blast(eggs[0].transform.Position - new Vector3(3.01f, 0, 0));
        Assert.Equal([true, true, true], eggs.Select(egg => egg.IsActive));
        Blast(eggs[0].transform.Position - new Vector3(2.9f, 0, 0));
        Blast(eggs[2].transform.Position);
        Assert.Equal([false, true, false], eggs.Select(egg => egg.IsActive));

        static void Blast(Vector3 place) =>
            EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", new(place, 0.1f, 0, Color.White, 0, null, 0));
    }

    [Fact]
    public void A_chest_opens_once_whether_it_is_hit_or_touched()
    {
        Film(StudioSequence.Ad18);
        var chest = Objects.FindFirst<State_SonarChest>()!;
        var waves = 0;
        chest.GetComponentInChildren<IBlastrixAbility>()!.onIsAbilityActiveChanged += isActive => waves += isActive ? 1 : 0;
        EventRegistry<ExplosionSignalArgs>.Raise(chest.GetComponent<IActor>()!, "LocalExplosion",
            new(chest.transform.Position, 1, 0, Color.White, 0, null, 0));
        Unit.MovementTransform.Position = chest.transform.Position;
        game.Seconds(4);
        Assert.Equal(1, waves);
    }

    [Fact]
    public void A_disabled_step_gives_the_unit_back_where_it_is()
    {
        Film(StudioSequence.Ad29);
        var step = Objects.FindFirst<MoveBlastrixToVideoAd>()!;
        var movement = Unit.GetDataSet<IBlastrixMovementController>();
        Play("wait 1");
        Assert.False(movement.IsMovementFrozen);
        Unit.MovementTransform.Position = new(6, 0.4f, 0);
        step.Play();
        game.Seconds(0.2f);
        Assert.True(movement.IsMovementFrozen);
        step.enabled = false;
        var place = Unit.MovementTransform.Position;
        game.Frames(2);
        Assert.False(movement.IsMovementFrozen);
        Assert.Equal(place.X, Unit.MovementTransform.Position.X, 0.1f);
    }
}
