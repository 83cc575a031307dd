/*
 * Resolves the text of a reference to a scene object, a component or an asset of the wanted type.
 * Find tries the tree around the holder first, scope by scope, then the assets, and only then the
 * rest of the tree. Each tree search starts Walk at one or more objects, and Walk resolves a path
 * step by step through ChildOf and ComponentOf. A miss is passed back as null until Find turns it
 * into an error, while an ambiguous name throws at once.
 */
namespace Engine;

/// <summary>Finds what a name in a content file refers to.</summary>
static class References
{
    public static object? Find(Type wanted, string text, ContentNode node, Whereabouts here)
    {
        if (text.Length == 0) throw node.Wrong("Expected a name, found an empty text. Write null for none.");
        var isAsset = typeof(DataAsset).IsAssignableFrom(wanted);
        // Without a holder, or when an asset type is wanted, the tree is not searched, so only
        // asset names can match.
        var inTree = here.Holder is null || isAsset ? null : Outwards(wanted, text, node, here);
        // A leading dot or slash ties the name to the tree, so a miss here does not fall back to
        // assets.
        if (text[0] is '.' or '/') return inTree ?? throw NotFound(wanted, text, node);

        var assets = Assets.Matching(wanted, text);
        if (assets.Count > 1)
            throw node.Wrong($"\"{text}\" is ambiguous: {string.Join(", ", assets.Select(Content.PlaceOf))}. Add the folder.");
        if (inTree is not null && assets.Count > 0)
            throw node.Wrong(
                $"\"{text}\" is both an object in this tree and a blueprint. Write \"./{text}\", or add the blueprint's folder.");
        if (inTree is not null) return inTree;
        if (assets.Count > 0) return assets[0];
        // Comes last, so an asset of that name wins over an object that no enclosing scope
        // reaches.
        return (here.Holder is null || isAsset ? null : Anywhere(wanted, text, node, here)) ?? throw NotFound(wanted, text, node);
    }

    public static ContentException NotFound(Type wanted, string text, ContentNode node)
    {
        var names = Assets.FindAll<EngineObject>().Where(wanted.IsInstanceOfType).Select(asset => asset.name);
        var kind = wanted == typeof(SceneObject) ? "object or blueprint" : TypeNames.Written(wanted);
        return node.Wrong($"Unknown {kind} \"{text}\".{Spelling.Hint(text, names)}");
    }

    // Searches the holder, then each parent up to the root, like nested scopes in code.
    static object? Outwards(Type wanted, string text, ContentNode node, Whereabouts here)
    {
        if (text[0] == '/') return Walk(here.Top!, text[1..], wanted, node);
        if (text[0] == '.') return Walk(here.Holder!, text, wanted, node);
        for (var at = here.Holder; at is not null; at = at.transform.Parent?.sceneObject)
        {
            if (Walk(at, text, wanted, node) is { } found) return found;
            // The root may itself have a parent; scopes beyond the root are not searched.
            if (at == here.Top) break;
        }
        return null;
    }

    static object? Anywhere(Type wanted, string text, ContentNode node, Whereabouts here)
    {
        // Compares by identity, so two distinct objects count as two matches even if they are
        // equal.
        var found = new HashSet<object>(ReferenceEqualityComparer.Instance);
        Search(here.Top!);
        if (found.Count > 1) throw node.Wrong($"\"{text}\" occurs {found.Count} times in this tree. Write its path.");
        return found.FirstOrDefault();

        void Search(SceneObject at)
        {
            if (Walk(at, text, wanted, node) is { } match) found.Add(match);
            foreach (var child in at.transform.Children) Search(child.sceneObject);
        }
    }

    /// <summary>Follows a path such as <c>Look/Arm</c>, <c>../Body/SpriteRenderer</c> or <c>Collider#2</c>.</summary>
    static object? Walk(SceneObject from, string path, Type wanted, ContentNode node)
    {
        var at = from;
        Component? component = null;
        foreach (var range in path.AsSpan().Split('/'))
        {
            var step = path[range];
            // A component has nothing below it, so it must be the last step of the path.
            if (component is not null) return null;
            if (step is "." or "") continue;
            if (step == "..")
            {
                if (at.transform.Parent is not { } above) return null;
                at = above.sceneObject;
                continue;
            }
            // A child hides a component whose type has the same name.
            if (ChildOf(at, step, node) is { } child) at = child;
            else if (ComponentOf(at, step) is { } found) component = found;
            else return null;
        }
        if (component is not null) return wanted.IsInstanceOfType(component) ? component : null;
        if (wanted.IsInstanceOfType(at)) return at;
        // A path that ends at an object also stands for its first component of the wanted type:
        // "Look/Arm" can give a renderer on Arm.
        foreach (var candidate in at.ComponentList)
            if (wanted.IsInstanceOfType(candidate)) return candidate;
        return null;
    }

    public static SceneObject? ChildOf(SceneObject parent, string name, ContentNode node)
    {
        SceneObject? found = null;
        foreach (var child in parent.transform.Children)
        {
            if (child.name != name) continue;
            // Ends the whole lookup, not just this step, because child order would otherwise
            // decide silently.
            if (found is not null) throw node.Wrong($"\"{parent.name}\" has several children named \"{name}\". Rename the one you mean.");
            found = child.sceneObject;
        }
        return found;
    }

    /// <summary>Returns the component with that type name; <c>#2</c> is the second one.</summary>
    public static Component? ComponentOf(SceneObject owner, string name)
    {
        var number = 1;
        // "Collider#2" becomes the name "Collider" and the number 2, which the loop counts down at
        // each match and returns at zero. Without a mark the number stays 1, the first match. "#0"
        // finds nothing, as the countdown starts below one.
        if (name.IndexOf('#') is > 0 and var mark && int.TryParse(name.AsSpan(mark + 1), out number)) name = name[..mark];
        foreach (var component in owner.ComponentList)
            if (TypeNames.IsNamed(component.GetType(), name) && --number == 0) return component;
        return null;
    }
}

/// <summary>The object that holds a reference, and the root of its tree. Both are null in a data asset.</summary>
readonly record struct Whereabouts(SceneObject? Holder, SceneObject? Top);
