using Xunit.Abstractions;

[assembly: TestCollectionOrderer("Blastrix.Tests.Share", "Blastrix.Tests")]

namespace Blastrix.Tests;

/// <summary>
/// Allows ./test to distribute the test classes to several processes: with TEST_SHARE=2/3, this one runs the second of every three.
/// </summary>
public sealed class Share : ITestCollectionOrderer
{
    public IEnumerable<ITestCollection> OrderTestCollections(IEnumerable<ITestCollection> testCollections)
    {
        var share = (Environment.GetEnvironmentVariable("TEST_SHARE") ?? "1/1").Split('/').Select(int.Parse).ToArray();
        return testCollections.OrderBy(collection => collection.DisplayName, StringComparer.Ordinal).Where((_, index) => index % share[1] == share[0] - 1);
    }
}
