namespace Norvane;

/// <summary>Walks up the chain of users.</summary>
public static class HMainExtension
{
    /// <summary>A chain of users longer than this is treated as a cycle.</summary>
    const int LongestChain = 1000;

    public static string? GetStandardMainID(this SceneObject sceneObject) => sceneObject.GetComponent<GOIDDefiner>()?.ID;

    /// <summary>The top of the context's chain of users.</summary>
    public static IDataSetContext GetFinalUser(this IDataSetContext startingMain)
    {
        var at = startingMain;
        for (var step = 0; step < LongestChain && at.UserContext is { } user; step++)
        {
            if (ReferenceEquals(user, at))
            {
                Log.Error("Actor assigned itself as it's own user. Actor = " + at.name);
                break;
            }
            at = user;
        }
        return at;
    }

    /// <summary>Finds the user that many steps up. If the chain is too short, returns false and reports the last user reached.</summary>
    public static bool GetUserAtDepth(this IActor startingMain, int depth, out IActor? depthMain, out IActor finalMain) =>
        Climb(startingMain, depth, static actor => actor.UserActor, out depthMain, out finalMain);

    public static bool GetUserAtDepth(this IDataSetContext startingMain, int depth, out IDataSetContext? depthMain,
        out IDataSetContext finalMain) =>
            Climb(startingMain, depth, static context => context.UserContext, out depthMain, out finalMain);

    static bool Climb<T>(T start, int depth, Func<T, T?> userOf, out T? depthMain, out T finalMain) where T : class
    {
        depthMain = finalMain = start;
        for (; depth > 0; depth--)
        {
            depthMain = userOf(finalMain);
            if (depthMain is null) return false;
            finalMain = depthMain;
        }
        return depth == 0;
    }

    /// <summary>The data set of the context or of the nearest user that has one.</summary>
    public static T? FindDatasetInSelfOrUsers<T>(this IDataSetContext context, out IDataSetContext? foundContext) where T : class
    {
        for (var at = context; at is not null; at = Next(at, context))
            if (at.TryGetDataSet<T>(out var found)) return Found(found, at, out foundContext);
        foundContext = null;
        return null;
    }

    public static T? FindDatasetInSelfOrUsers<T>(this IDataSetContext context, int index, out IDataSetContext? foundContext) where T : class
    {
        for (var at = context; at is not null; at = Next(at, context))
            if (at.TryGetDataSet<T>(index, out var found)) return Found(found, at, out foundContext);
        foundContext = null;
        return null;
    }

    public static T? FindDatasetInSelfOrUsers<T>(this IDataSetContext context, string key, out IDataSetContext? foundContext)
        where T : class
    {
        for (var at = context; at is not null; at = Next(at, context))
            if (at.TryGetDataSet<T>(key, out var found)) return Found(found, at, out foundContext);
        foundContext = null;
        return null;
    }

    static IDataSetContext? Next(IDataSetContext at, IDataSetContext start) =>
        ReferenceEquals(at.UserContext, start) ? null : at.UserContext;

    static T Found<T>(T found, IDataSetContext at, out IDataSetContext? foundContext)
    {
        foundContext = at;
        return found;
    }
}
