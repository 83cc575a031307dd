/*
 * Plays the life of a pooled practice target against real explosions. The pools are registered as
 * global data sets before anything is retrieved, and an actor cloned from ExplosionControl stands
 * as the one who requests the blasts. Target and Blast advance the game themselves so that
 * spawning and damage can take effect, while Look only reads the health and the flash of the first
 * target.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class TargetTests : Yard
{
    [Fact]
    public void A_target_in_a_blast_flashes_loses_health_and_dies_and_comes_back_as_new()
    {
        GameContent.Load();
        var pool = new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>();
        GlobalDataSets.SetDataSet<IGOPool>(pool);
        GlobalDataSets.SetDataSet<ISOPool>(pool.sceneObject.AddComponent<GeneralDataAssetPool>());
        var control = Objects.Clone(Assets.Find<SceneObject>("ExplosionControl")!).GetComponent<CoreActor>()!;
        game.Frames(4);

        CoreActor Target()
        {
            var target = pool.Retrieve(Assets.Find<SceneObject>("PracticeTarget")!)!.GetComponent<CoreActor>()!;
            game.Frames(4);
            return target;
        }
        void Blast()
        {
            EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest",
                new(new(0.1f, 0, 0), 1.2f, 0, Color.White, 0, null, 0, requestingActor: control,
                    damageBlueprint: Assets.Find<SceneObject>("Damage")));
            game.Seconds(0.1f);
        }

        var first = Target();
        var renderer = first.GetComponentInChildren<SpriteRenderer>()!;
        var look = new PropertySet();
        var hits = new List<IActor>();
        first.GetDataSet<EffectApplyAbleDataset>().onEffectAdded += hits.Add;
        (float Health, float Flash) Look()
        {
            renderer.GetProperties(look);
            // The flash is rounded to a tenth so that a nearly faded one compares equal to 0.
            return (first.GetDataSet<INumericAttribute>().Current, MathF.Round(look.GetFloat("_Flash"), 1));
        }

        Assert.Equal((3, 0), Look());
        Blast();
        Assert.InRange(Look().Flash, 0.5f, 1);
        game.Seconds(0.3f);
        Assert.Equal((2, 0), Look());
        Blast();
        Blast();
        Assert.Equal((false, false), (first.IsRunning, first.sceneObject.IsActive));

        // The pool hands back the very same instance, so Look, which still reads the first target,
        // also checks the revived one.
        Assert.Same(first, Target());
        Assert.Equal((3, 0), Look());
        Assert.Equal((3, 1), (hits.Count, hits.Distinct().Count()));
        Assert.Empty(errors);
    }
}
