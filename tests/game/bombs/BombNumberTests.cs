/*
 * Checks the numbers behind the bombs without throwing one: attributes per upgrade level, the
 * generations of smaller bombs, and the climb boost read from JSON. The first two tests share one
 * static bomb, so reading its attributes must not change it.
 */
using Engine;

namespace Blastrix.Tests;

public class BombNumberTests : GameTest
{
    static AttributeUpgrade Add(BombAttributeType type, float amount) => new() { AttributeType = type, UpgradeValue = amount };

    /// <summary>A bomb of radius 2 with two generations of smaller bombs. The second upgrade step skips the first generation.</summary>
    static readonly DS_BombAttributesItem bomb = new()
    {
        BaseAttributes = new() { Radius = 2, SpawnCount = 4 },
        SubBombBaseAttributes = [new() { Radius = 1 }, new() { Radius = 0.5f }],
        Upgrades =
        [
            new()
            {
                // Two amounts of 0.6 leave the spawn count at 4, because the fraction of each
                // amount is dropped before it is added; their sum of 1.2 would have given 5. In
                // the same way 1.9 raises the stack from 1 to 2, and -1.5 in the next step lowers
                // the count from 4 to 3.
                BaseUpgrades = [Add(BombAttributeType.Radius, 0.5f), Add(BombAttributeType.SpawnCount, 0.6f),
                    Add(BombAttributeType.SpawnCount, 0.6f), Add(BombAttributeType.MaxStack, 1.9f)],
                SubBombUpgrades = [new()
                {
                    SubBombIndex = 0, Upgrades = [Add(BombAttributeType.Radius, 0.25f)]
                }, new() { SubBombIndex = 1, Upgrades = [Add(BombAttributeType.Radius, 1)] }],
            },
            new()
            {
                BaseUpgrades = [Add(BombAttributeType.Radius, 0.5f), Add(BombAttributeType.SpawnCount, -1.5f)],
                SubBombUpgrades = [new() { SubBombIndex = 1, Upgrades = null }]
            },
            new() { BaseUpgrades = null, SubBombUpgrades = null },
        ],
    };

    [Theory]
    [InlineData(-3, 2, 4, 1, 1, 0.5f)]
    [InlineData(0, 2, 4, 1, 1, 0.5f)]
    [InlineData(1, 2.5f, 4, 2, 1.25f, 1.5f)]
    [InlineData(2, 3, 3, 2, 1.25f, 1.5f)]
    [InlineData(99, 3, 3, 2, 1.25f, 1.5f)] // limited to the existing steps
    public void The_attributes_of_a_bomb_increase_with_its_level(int level, float radius, int spawnCount, int maxStack, float firstRadius,
        float secondRadius)
    {
        var numbers = bomb.GetBaseBomAttributesAtLevel(level);
        Assert.Equal((radius, spawnCount, maxStack), (numbers.Radius, numbers.SpawnCount, numbers.MaxStack));
        Assert.Equal([firstRadius, secondRadius], bomb.GetAllSubBombAttributesAtLevel(level).Select(sub => sub.Radius));
        // Changing the returned record must not affect the bomb.
        numbers.Radius = 50;
        Assert.Equal(radius, bomb.GetBaseBomAttributesAtLevel(level).Radius);
    }

    [Fact]
    public void There_are_no_more_generations_than_written()
    {
        // The bomb has two generations, 0 and 1, so the indexes -1 and 2 lie just outside on
        // either side and give null.
        Assert.Null(bomb.GetSubBombAttributesAtLevel(-1, 1));
        Assert.Null(bomb.GetSubBombAttributesAtLevel(2, 1));
        Assert.Empty(new DS_BombAttributesItem { SubBombBaseAttributes = null }.GetAllSubBombAttributesAtLevel(1));

        var spawner = new DS_SubBombSpawner { SubBombAttributeStack = [.. bomb.GetAllSubBombAttributesAtLevel(0)] };
        // Each pick removes an entry, beginning with the first generation, and an empty stack
        // gives null.
        Assert.Equal([1, 0.5f, null], new[] { spawner.Pick(), spawner.Pick(), spawner.Pick() }.Select(numbers => numbers?.Radius));
    }

    [Fact]
    public void The_climb_boost_can_be_tuned_from_outside()
    {
        ExpectError("Failed to parse ClimbBoostMultiplierSetup");
        var setup = new ClimbBoostMultiplierSetup();
        // Empty, broken or mistyped texts must neither throw nor change a value. The valid text
        // after them changes only the increment and ignores the unknown name, so the other four
        // numbers are still the defaults.
        foreach (var json in new[] { null, "", "null", "{ not json", "[1]", """{ "BaseTapMultiplier": "much" }""" }) setup.Parse(json);
        setup.Parse("""{ "RapidTapIncrement": 0.15, "Unknown": 3 }""");
        Assert.Equal((1, 1, 0.15f, 1, 0.2f), (setup.AutoExplodeMultiplier, setup.RapidTapMaxMultiplier, setup.RapidTapIncrement,
            setup.RapidTapThreshold, setup.BaseTapMultiplier));
    }
}
