/*
 * Checks that pools hand objects out again without giving one object to two users. The scratch
 * pools lend lists, sets, dictionaries and arrays through static calls, while Crates and EmptyPool
 * derive from ClassPool and supply the CloneOperation that makes new objects. Static pools outlive
 * a single test, so what one test leaves in them can be met by the next.
 */
namespace Norvane.Tests;

public class PlainPoolTests
{
    [Fact]
    public void Scratch_collections_come_back_empty_and_in_order()
    {
        var (first, second) = (HListPool<char>.Get(), HListPool<char>.Get());
        first.Add('a');
        first.PoolReturn();
        second.PoolReturn();
        Assert.NotSame(first, second);
        // The oldest return comes out first; this needs a pool that held nothing older at the
        // start.
        Assert.Same(first, HListPool<char>.Get());
        Assert.Empty(first);

        Dictionary<char, int>? dictionary = null;
        HPoolUtility.AssignDictionary(ref dictionary);
        dictionary!['a'] = 1;
        var lent = dictionary;
        HPoolUtility.ReturnDictionary(ref dictionary);
        Assert.Null(dictionary);
        Assert.Empty(lent);
    }

    /// <summary>
    /// If the second return were accepted, the two Gets would receive the same object.
    /// </summary>
    [Fact]
    public void A_collection_returned_twice_never_reaches_two_users()
    {
        var set = HHashSetPool<char>.Get();
        set.PoolReturn();
        set.PoolReturn();
        Assert.NotSame(HHashSetPool<char>.Get(), HHashSetPool<char>.Get());

        var array = HArrayPool<char>.Get(5);
        array.PoolReturn();
        array.PoolReturn();
        Assert.NotSame(HArrayPool<char>.Get(5), HArrayPool<char>.Get(5));
    }

    [Fact]
    public void Scratch_arrays_have_the_length_asked_for_and_keep_their_contents()
    {
        var array = HArrayPool<int>.Get(500);
        array[7] = 7;
        array.PoolReturn();
        Assert.Equal(3, HArrayPool<int>.Get(3).Length);
        // Arrays are kept by length and not cleared, so a user must not expect zeros.
        Assert.Same(array, HArrayPool<int>.Get(500));
        Assert.Equal(7, array[7]);
    }

    [Fact]
    public void Objects_of_a_key_are_reused_oldest_first()
    {
        var (a, b) = (CratePool.Retrieve("wood"), CratePool.Retrieve("wood"));
        Assert.Equal("wood", a!.Material);
        Assert.NotSame(a, b);

        // The crate was made for wood, so returning it under steel must not put it in front of b
        // in the queue for wood.
        CratePool.Return("steel", a);
        CratePool.Return("wood", b!);
        CratePool.Return("wood", a);
        Assert.Same(b, CratePool.Retrieve("wood"));
        Assert.Same(a, CratePool.Retrieve("wood"));
    }

    [Fact]
    public void An_object_returned_twice_is_handed_out_once()
    {
        ExpectError("wasn't considered as active");
        var pool = new Crates();
        pool.Initialize("wood", [], 0);
        var crate = pool.Retrieve()!;
        pool.Return(crate);
        pool.Return(crate);
        pool.ReturnForDestroy(crate);
        Assert.Same(crate, pool.Retrieve());
        Assert.NotSame(crate, pool.Retrieve());
    }

    [Fact]
    public void A_pool_that_cannot_make_objects_gives_up()
    {
        var pool = new EmptyPool();
        pool.Initialize(0, [], 0);
        Assert.Null(pool.Retrieve());
        // A null from CloneOperation leads to another try, and the limit keeps this from running
        // forever.
        Assert.Equal(1001, pool.Tries);
    }

    class Crate { public string? Material; }

    class Crates : ClassPool<string, Crate>
    {
        /// <summary>
        /// Stamping the key on the crate lets a test see which key it was made for.
        /// </summary>
        protected override Crate CloneOperation() => new() { Material = _key };
    }

    static class CratePool
    {
        public static Crate? Retrieve(string key) => ClassPoolDictionary<string, Crates, Crate>.Retrieve(key);
        public static void Return(string key, Crate crate) => ClassPoolDictionary<string, Crates, Crate>.Return(key, crate);
    }

    class EmptyPool : ClassPool<int, Crate>
    {
        public int Tries;
        protected override Crate? CloneOperation()
        {
            Tries++;
            return null;
        }
    }
}
