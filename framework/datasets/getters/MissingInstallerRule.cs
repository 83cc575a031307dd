/*
 * Reports required getters that no data set on their actor can satisfy. Omissions groups the
 * components below a root by their parent actor, gathers each actor's installers once through
 * InstallersOf, and tests each getter against them with Serves, then against data sets supplied in
 * code with InstallsInCode. It is an iterator, so the checks run only as the caller enumerates.
 */
using System.Reflection;

namespace Norvane;

/// <summary>
/// Checks that an actor installs the data sets that the <see cref="ResolvedAttribute"/> getters of its own components read.
/// </summary>
[Toolkit]
sealed class MissingInstallerRule : IOmissionRule
{
    public IEnumerable<(Component, string)> Omissions(SceneObject root)
    {
        // States that are not below an actor are run by another one, which is unknown here.
        var byActor = root.GetComponentsInChildren<Component>(includeInactive: true)
            .GroupBy(component => component.GetComponentInParent<Actor>());
        foreach (var components in byActor)
        {
            if (components.Key is not { } actor) continue;
            var installers = InstallersOf(actor, components);
            foreach (var state in components.OfType<MonoStateComponent>())
                foreach (var field in GetterField.Of(state.GetType()))
                {
                    // A field without the attribute has a null Resolved and drops out here like an
                    // optional one. An unset getter field has no type or key to look for.
                    if (field.Resolved is not { Optional: false } || field.GetterOn(state) is not { } getter || !NeedsOwnInstaller(getter))
                        continue;
                    if (installers.Exists(installer => Serves(installer, getter))
                        || components.Any(other => InstallsInCode(other, getter.DataType))) continue;
                    var key = getter.DictionaryKey is { } named ? $" with key \"{named.ID}\"" : "";
                    yield return (state,
                        $"\"{field.Name}\" needs a {TypeNames.Written(getter.DataType)}{key}, but its actor installs none. " +
                            "Add the manifest to the actor, or correct the getter's key or address.");
                }
        }
    }

    /// <summary>
    /// Both this flag and the attribute's can make a getter optional, so either one exempts it.
    /// </summary>
    static bool NeedsOwnInstaller(IDataGetter getter) =>
        getter is { IsOptional: false, AddressType: DataSetAddressType.Context, InstallType: not DataSetInstallType.Index };

    static List<IDataSetInstaller> InstallersOf(Actor actor, IEnumerable<Component> components)
    {
        var found = new List<(string Place, IDataSetInstaller Installer)>();
        Hooks.FindAll(actor, "", found);
        AddManifestsOn(actor.DataSetManifestObject as SceneObject ?? actor.sceneObject);
        foreach (var installer in components.OfType<AwakeDataSetInstaller>()) AddManifestsOn(installer.ManifestObject);
        // Installers flagged global are dropped because InstallField ignores the context for them,
        // so their data set does not land in the actor.
        return [.. found.Select(entry => entry.Installer).Where(installer => !installer.InstallGlobal)];

        void AddManifestsOn(SceneObject? holder)
        {
            // For a redirected manifest the search goes on at its target. A target equal to the
            // holder is skipped, as following it would repeat this call endlessly.
            foreach (var manifest in holder?.GetComponents<MBDataSetManifest>() ?? [])
                if (manifest is not RedirectedManifest redirected) Hooks.FindAll(manifest, "", found);
                else if (redirected.ManifestObject != holder) AddManifestsOn(redirected.ManifestObject);
        }
    }

    // A data set is also registered under its interfaces and base classes.
    static bool Serves(IDataSetInstaller installer, IDataGetter getter) =>
        getter.DataType.IsInstanceOfType(installer.InstalledData) && installer.InstallType == getter.InstallType &&
        installer.DictionaryKey?.ID == getter.DictionaryKey?.ID;

    /// <summary>Services register themselves, and some actors and manifests install data sets without an installer.</summary>
    static bool InstallsInCode(Component component, Type wanted)
    {
        if (wanted.IsInstanceOfType(component)) return true;
        if (component is not (Actor or MBDataSetManifest)) return false;
        const BindingFlags declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // GetFields on a derived type leaves out private fields of its bases, so each level is
        // read separately. Only the declared type counts: a field typed as a class that implements
        // the wanted interface matches, whatever its value.
        for (var type = component.GetType(); type is not null; type = type.BaseType)
            if (Array.Exists(type.GetFields(declared), field => field.FieldType.IsAssignableTo(wanted))) return true;
        return false;
    }
}
