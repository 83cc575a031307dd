using Xunit.Sdk;
using Xunit.v3;

[assembly: TestCollectionOrderer(typeof(Blastrix.Tests.Share))]

namespace Blastrix.Tests;

/// <summary>
/// Allows ./test to distribute the test classes to several processes: with TEST_SHARE=2/3, this one runs the second of every three.
/// </summary>
public sealed class Share : ITestCollectionOrderer
{
    public IReadOnlyCollection<T> OrderTestCollections<T>(IReadOnlyCollection<T> testCollections) where T : ITestCollection
    {
        var share = (Environment.GetEnvironmentVariable("TEST_SHARE") ?? "1/1").Split('/').Select(int.Parse).ToArray();
        return [.. testCollections.OrderBy(collection => collection.TestCollectionDisplayName, StringComparer.Ordinal)
            .Where((_, index) => index % share[1] == share[0] - 1)];
    }
}
