/*
 * Collects findings about loaded content and turns them into error lines. FindFaults and
 * FindOmissions walk the same owners, gather the records of each through Hooks.FindAll and add to
 * the shared _findings list; Describe then words that list and leaves out repeats. The list is
 * never cleared, so use a new instance for each check, as Content.CheckOmissions does.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>Finds what is wrong with content that has loaded. Assets and blueprints that only serve as a base are skipped.</summary>
sealed class ContentCheck(TypeNames types, ContentSources sources)
{
    /// <summary>
    /// Static because the answer depends on the type alone, which spares later checks the
    /// reflection in RequiredFieldsOf.
    /// </summary>
    static readonly ConcurrentDictionary<Type, AuthoredField[]> _requiredFields = new();

    readonly List<(EngineObject Owner, string Path, string Message)> _findings = [];

    /// <summary>Asks every <see cref="IChecked"/> and <see cref="IContentRule"/>, and checks the order of components.</summary>
    public List<string> FindFaults()
    {
        var found = new List<(string Path, IChecked Rule)>();
        foreach (var owner in Owners())
        {
            found.Clear();
            Hooks.FindAll(owner, "", found);
            foreach (var (path, rule) in found)
                foreach (var fault in rule.Faults()) _findings.Add((owner, path, fault));
            if (owner is not Component component) continue;
            foreach (var fault in ComponentOrder.FaultsOf(component)) _findings.Add((owner, "", fault));
        }
        // Describe must come after the loop, since it reads the finished list. Content rules are
        // asked once for the content as a whole, and their lines bypass the wording and the filter
        // for copies.
        return [.. Describe().Distinct(), .. types.CreateAll<IContentRule>().SelectMany(rule => rule.Faults())];
    }

    /// <summary>Finds required references that are null, and asks every <see cref="IOmissionRule"/>.</summary>
    public List<string> FindOmissions()
    {
        var records = new List<(string Path, object Record)>();
        foreach (var owner in Owners())
        {
            records.Clear();
            Hooks.FindAll(owner, "", records);
            foreach (var (path, record) in records) AddOmissions(owner, path, record);
        }
        foreach (var rule in types.CreateAll<IOmissionRule>())
            foreach (var root in Roots())
                foreach (var (component, message) in rule.Omissions(root)) _findings.Add((component, "", message));
        return [.. Describe().Distinct(), .. types.CreateAll<IContentRule>().SelectMany(rule => rule.Omissions())];
    }

    /// <summary>
    /// Scenes are left out as assets because their components come in through Roots. Inactive
    /// objects are included, so a component that is switched off at the start is checked as well.
    /// </summary>
    IEnumerable<EngineObject> Owners() => Assets.FindAll<DataAsset>().Where(asset => asset is not SceneAsset && !sources.IsOnlyBase(asset))
        .Concat<EngineObject>(Roots().SelectMany(root => root.GetComponentsInChildren<Component>(includeInactive: true)));

    IEnumerable<SceneObject> Roots() => Assets.FindAll<SceneObject>().Where(blueprint => !sources.IsOnlyBase(blueprint))
        .Concat(Assets.FindAll<SceneAsset>().SelectMany(scene => scene.Roots));

    void AddOmissions(EngineObject owner, string path, object record)
    {
        foreach (var field in _requiredFields.GetOrAdd(record.GetType(), RequiredFieldsOf))
            if (field.Get(record) is null)
                _findings.Add((owner, path,
                    $"Missing required field \"{field.Name}\" ({TypeNames.Written(field.Type)}). Set it, or make it nullable if it is optional."));
        if (record is not IChecked rule) return;
        foreach (var omission in rule.Omissions()) _findings.Add((owner, path, omission));
    }

    /// <summary>
    /// A required field has a reference type declared without a question mark. One declared as
    /// "BehaviourTask _root = null!" counts, because the exclamation mark only silences the
    /// compiler and leaves the declared type non-nullable.
    /// </summary>
    static AuthoredField[] RequiredFieldsOf(Type type) => Array.FindAll(FieldTable.ArrayOf(type), field =>
        !field.Type.IsValueType && !field.Info.IsDefined(typeof(MayBeOmittedAttribute)) && !HasTypeParameter(field.Info) &&
        new NullabilityInfoContext().Create(field.Info).ReadState == NullabilityState.NotNull);

    // A field of type T can contain anything, including null.
    static bool HasTypeParameter(FieldInfo field) =>
        field.DeclaringType is { IsGenericType: true } owner &&
        owner.GetGenericTypeDefinition().GetMemberWithSameMetadataDefinitionAs(field) is FieldInfo { FieldType.IsGenericParameter: true };

    /// <summary>Words the findings. One that shows in the defining blueprint is not repeated for its copies.</summary>
    IEnumerable<string> Describe()
    {
        // Holds what was found at the definitions themselves. If a blueprint's component lacks a
        // field and three scenes place that blueprint, the three copies match this entry and one
        // line remains. A fault that only a copy has, or whose definition was skipped as a mere
        // base, has no entry here and is still reported.
        var atDefinition = _findings.Where(finding => sources.Of(finding.Owner) is { IsCopy: false })
            .Select(finding => (sources.Of(finding.Owner)!.Value.Definition, finding.Path, finding.Message)).ToHashSet();
        foreach (var (owner, path, message) in _findings)
        {
            var source = sources.Of(owner);
            if (source is { IsCopy: true, Definition: var definition } && atDefinition.Contains((definition, path, message))) continue;
            var inherited = source is { Extension: not null } ? $", from {source.Value.Definition}" : "";
            var placed = source?.Placement is { } placement ? $", placed in {placement}" : "";
            yield return $"{Content.PlaceOf(owner)}: {owner.name}/{TypeNames.SimpleName(owner.GetType())}{path}{inherited}{placed}: {message}";
        }
    }
}
