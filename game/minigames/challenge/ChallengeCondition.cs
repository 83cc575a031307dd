/*
 * Describes how likely the user should be to finish at each place, as weights that a subclass
 * combines with a test of when they apply. Converters create the conditions from remote JSON, and
 * a data set offers these converters under an interface, through which DS_CollectChallengeGlobal
 * finds them when its remote values arrive. GetRandomPlace then turns the weights of a condition
 * into one place.
 */
using System.Globalization;
using System.Text.Json.Nodes;

namespace Blastrix;

/// <summary>The probability of each place at which the user should finish, and when it applies.</summary>
public abstract class ChallengeCondition : IJSONNodeSerializable
{
    // Relative to each other.
    public float FirstPlace = 15;
    /// <summary>
    /// The defaults add up to 100, so each can be read as a percentage; other sums work too, as
    /// GetRandomPlace scales its draw by the sum.
    /// </summary>
    public float SecondPlace = 22.5f;
    public float ThirdPlace = 25;
    public float FourthPlace = 22.5f;
    /// <summary>And all places after it.</summary>
    public float FifthPlace = 15;

    public abstract string Name { get; }

    /// <summary>
    /// The field names are the JSON keys, so renaming a field breaks the reading of existing data.
    /// </summary>
    public virtual JsonNode GetJson() => new JsonObject
    {
        [nameof(FirstPlace)] = FirstPlace, [nameof(SecondPlace)] = SecondPlace, [nameof(ThirdPlace)] = ThirdPlace,
        [nameof(FourthPlace)] = FourthPlace, [nameof(FifthPlace)] = FifthPlace,
    };

    /// <summary>Missing weights are 0.</summary>
    public virtual void ReadJson(JsonNode? jsonNode)
    {
        (FirstPlace, SecondPlace, ThirdPlace, FourthPlace, FifthPlace) =
            (Read(nameof(FirstPlace)), Read(nameof(SecondPlace)), Read(nameof(ThirdPlace)), Read(nameof(FourthPlace)),
                Read(nameof(FifthPlace)));

        // Going through text accepts both 22.5 and "22.5", and the invariant culture keeps the
        // decimal point independent of the device. Negative weights become 0.
        float Read(string name) =>
            jsonNode is JsonObject weights && float.TryParse($"{weights[name]}", CultureInfo.InvariantCulture, out var weight)
                ? Math.Max(0, weight) : 0;
    }

    public abstract bool IsConditionMet(CollectChallengeData challengeData);

    public IEnumerable<(int Place, float Weight)> GetPlaceProbabilities() =>
        [(0, FirstPlace), (1, SecondPlace), (2, ThirdPlace), (3, FourthPlace), (4, FifthPlace)];

    /// <summary>Returns a place, counted from 0.</summary>
    public int GetRandomPlace(int maxPlayers)
    {
        var places = GetPlaceProbabilities().ToArray();
        var left = Chance.Cosmetic.NextSingle() * places.Sum(place => place.Weight);
        foreach (var (place, weight) in places)
        {
            // With the default weights, a draw of 0.5 starts at 50 and falls to 35, 12.5 and
            // -12.5, which gives place 2.
            left -= weight;
            if (left <= 0) return place < 4 ? place : Chance.Cosmetic.Next(4, Math.Max(5, maxPlayers));
        }
        // Reached only if rounding leaves a small rest after the last weight; if all weights are
        // 0, the loop already returns place 0.
        return 0;
    }
}

[Toolkit]
public class ChallengeConditionStandard : ChallengeCondition
{
    public override string Name => "Standard";
    public override bool IsConditionMet(CollectChallengeData challengeData) => true;
}

/// <summary>Base class for the conditions of the ore challenge.</summary>
public abstract class ChallengeConditionMine : ChallengeCondition;

public class ChallengeConditionMineStandard : ChallengeConditionMine
{
    public override string Name => "Standard";
    /// <summary>
    /// As the last condition met decides, this one overrides all those before it in a list and
    /// belongs at the start as a fallback.
    /// </summary>
    public override bool IsConditionMet(CollectChallengeData challengeData) => true;
}

/// <summary>Provides the classes that a remote list of conditions can contain.</summary>
public interface ICollectChallengeJSONConvertProvider
{
    IEnumerable<IRemoteReadyClassConverter<ChallengeCondition>> GetConverters();
}

public class MineChallengeConditionConverter_Standard : RemoteReadyClassConverterBase<ChallengeConditionMineStandard>
{
    protected override ChallengeConditionMineStandard CreateInstance() => new();
}

public class DS_CollectMineChallengeConditionConverter : DataSet, ICollectChallengeJSONConvertProvider
{
    /// <summary>
    /// A new condition class needs a converter here, or its remote entries are skipped.
    /// </summary>
    public IEnumerable<IRemoteReadyClassConverter<ChallengeCondition>> GetConverters() => [new MineChallengeConditionConverter_Standard()];

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Makes the data set available under the interface, which is the type that the lookup asks
        // for.
        BindField<ICollectChallengeJSONConvertProvider>(context);
    }
}

/// <summary>Install it globally, with the same key as <see cref="DS_CollectChallengeGlobal"/>.</summary>
public class MNF_CollectMineChallengeConditionConverter : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_CollectMineChallengeConditionConverter> _converter = new();

    public override void OnInstallManifestData(IActor? actor) => _converter.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_converter];
}
