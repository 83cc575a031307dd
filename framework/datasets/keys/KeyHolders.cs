/*
 * Stores string IDs in order, with an optional set beside the list for lookups. The holders'
 * public members call InitializeIfNot first, which feeds the authored keys through OnAdd, the same
 * path that Add takes, so an override sees both kinds of ID. The two config assets at the end only
 * expose authored lists.
 */
namespace Norvane;

/// <summary>A list of key IDs. The authored keys are read on first use; more can be added at run time.</summary>
public abstract class KeyHolder
{
    [Authored("keys")] List<GenericKey> _setup = [];
    bool _isInitialized;

    protected readonly List<string> _list = [];

    public int Count { get { InitializeIfNot(); return _list.Count; } }

    public void InitializeIfNot()
    {
        if (_isInitialized) return;
        // Set before the loop, so that an OnAdd override reading Count or Contains does not start
        // the loading again.
        _isInitialized = true;
        foreach (var key in _setup) OnAdd(key.ID);
    }

    public void Add(string id)
    {
        InitializeIfNot();
        OnAdd(id);
    }

    public void Remove(string id)
    {
        // Without this, removing an authored ID before first use would do nothing, and the later
        // load would bring it back.
        InitializeIfNot();
        OnRemove(id);
    }

    public abstract bool Contains(string id);

    protected virtual void OnAdd(string id) => _list.Add(id);
    protected virtual void OnRemove(string id) => _list.Remove(id);
}

[Toolkit]
public sealed class KeyList : KeyHolder, IEnumerable<string>
{
    public override bool Contains(string id) { InitializeIfNot(); return _list.Contains(id); }
    public IEnumerator<string> GetEnumerator() { InitializeIfNot(); return _list.GetEnumerator(); }
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

/// <summary>A key holder backed by a set, for fast membership tests.</summary>
public abstract class KeyHolderWithSet : KeyHolder
{
    readonly HashSet<string> _set = [];

    public override bool Contains(string id) { InitializeIfNot(); return _set.Contains(id); }

    protected override void OnAdd(string id)
    {
        _set.Add(id);
        base.OnAdd(id);
    }

    protected override void OnRemove(string id)
    {
        _set.Remove(id);
        base.OnRemove(id);
    }
}

[Toolkit]
public sealed class KeyListSet : KeyHolderWithSet, IEnumerable<string>
{
    public IEnumerator<string> GetEnumerator() { InitializeIfNot(); return _list.GetEnumerator(); }
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

[Toolkit]
public sealed class KeySet : KeyHolderWithSet
{
    /// <summary>
    /// Authored keys come first: with two of them and no removals, the first ID added at run time
    /// is at position 2.
    /// </summary>
    public string this[int position] { get { InitializeIfNot(); return _list[position]; } }
}

public struct IDPath
{
    public string PathID, Path;
}

[Toolkit]
public class PathListConfig : DataAsset
{
    [Authored("entries")] List<IDPath> _list = [];

    public List<IDPath> List { get => _list; set => _list = value; }
    /// <summary>
    /// Builds a new array on each call, so changing it leaves the entries untouched.
    /// </summary>
    public string[] GetPaths() => [.. _list.Select(entry => entry.Path)];
}

[Toolkit]
public class StringListConfig : DataAsset
{
    [Authored("entries")] List<string> _list = [];

    public List<string> List { get => _list; set => _list = value; }
}
