/*
 * Provides the ground on which single bombs are tested without the real maps and items. A derived
 * class calls Load once to build the unit, the map and a bomb from JSON fragments, and then Throw,
 * or Bomb if it needs to change something before the bomb begins. Explosion requests end up in the
 * shared blasts list through a handler that the constructor registers. Stopped bombs return to a
 * pool, so a later call can hand out the same object again.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// A unit that can throw test bombs, on a map where each unit of depth reduces a bomb without power by a twentieth. Records the explosions.
/// </summary>
public abstract class BombYard : Yard
{
    static readonly string[] signals = ["Bombs", "Blasts", "Sounds", "Effects"];

    /// <summary>
    /// In the order in which they were raised, including those that a test raises itself.
    /// </summary>
    protected readonly List<ExplosionSignalArgs> blasts = [];
    /// <summary>
    /// Null until Load has run.
    /// </summary>
    protected CoreActor unit = null!;

    protected BombYard()
    {
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, blast) => blasts.Add(blast));
    }

    /// <summary>Loads a bomb of radius 2 with the given states.</summary>
    protected void Load(string states, string bomb = "", string components = "", string unitComponents = "", string unitChildren = "",
        params ContentFile[] others)
    {
        // The fragments are pasted in behind a comma, so they must not start with one, and an
        // empty one leaves a trailing comma. The default states run on a child called Run. As
        // stopOnFinish is false, a bomb whose states are finished keeps running until something
        // stops it. The unit's Wide attribute of 3 multiplies the radius, so 2 becomes 6 for bombs
        // that this unit uses.
        unit = Unit("", $$"""
            { "type": "AttributeHandleManifest", "attributeDataset": { "Key": "Power", "current": 10 } },
            { "type": "AttributeHandleManifest", "attributeDataset": { "Key": "Wide", "current": 3 } }, {{unitComponents}}
            """, unitChildren,
            [.. signals.Select(file => GameFile($"signals/{file}.json")), GameFile("items/Keywords.json"), .. others,
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Power", "Wide"] }"""),
            ContentFile.FromText("TestMap.json", """
                { "type": "SOContext_Map", "keywords": [{ "Key": "ItemType", "StringValue": "Map" }],
                  "mapItem": { "PressureCurve": [[0, 0], [100, 100, "Linear"]], "PressureDifferenceRadiusCurve": [[0, 0], [20, 1, "Linear"], [100, 5, "Linear"]] } }
                """),
            ContentFile.FromText("TestItem.json", """
                { "type": "SOContext_BombItem", "keywords": [{ "Key": "ItemType", "StringValue": "Bomb" }],
                  "UpgradeableItem": { "upgradeKey": "TestItem", "maxUpgradeLevel": 2 },
                  "bombInfo": { "screenShakeMultiplier": 0.5, "effectedByBlastrixRadiusMultiplier": true },
                  "bombAttributes": { "BaseAttributes": { "Radius": 2, "Damage": 7, "SpawnCount": 3, "Range": 4 },
                    "Upgrades": [{ "BaseUpgrades": [{ "AttributeType": "Radius", "UpgradeValue": 1 }] }] } }
                """),
            ContentFile.FromText("TestBomb.json", $$"""
                { "blueprint": {
                    "components": [
                      { "type": "CoreActor", "running": "Run", "stopActions": "ReturnPool", "poolMember": ".", "stopOnFinish": false }, "GOPoolMember",
                      { "type": "BrixItemKeyManifest", "value": "TestItem" },
                      { "type": "MNF_Bomb", "explosionDataset": { "ExplosionShapeIndex": 2, {{bomb}} },
                        "explosionSoundDataSet": { "clips": [{ "Volume": 0.8 }] } },
                      { "type": "ACS_BlastrixBombExplode", "blastrixPower": { "address": "FinalUser", "key": "Power" },
                        "blastrixRadiusMultiplier": { "address": "FinalUser", "key": "Wide" } }, {{components}} ],
                    "children": [{ "name": "Run", "components": ["MultiStateComponent", {{states}}] }] } }
                """)]);
        // Has to follow the call above, which loads the map that is looked up here.
        GlobalDataSets.SetDataSet(new DS_MapLoad { ActiveMap = Assets.Find<ItemKeyProvider>("TestMap") });
    }

    /// <summary>Creates a bomb at that depth, without starting it.</summary>
    protected Actor Bomb(float depth = 0, IActor? user = null)
    {
        // The user is set before the bomb initializes, because its components refer to attributes
        // of their final user. Depth counts downwards: 20 places the bomb at y = -20.
        var bomb = unit.GOPool!.Retrieve(Assets.Find<SceneObject>("TestBomb")!)!.GetComponent<Actor>()!;
        bomb.UserActor = user ?? unit;
        bomb.InitializeIfNot();
        bomb.transform.Position = new(0, -depth, 0);
        bomb.sceneObject.SetActive(true);
        return bomb;
    }

    /// <summary>
    /// Begins the bomb at once, so its position and user can no longer be chosen beforehand as with
    /// Bomb.
    /// </summary>
    protected Actor Throw(float depth = 0)
    {
        var bomb = Bomb(depth);
        bomb.BeginIfNot();
        return bomb;
    }
}
