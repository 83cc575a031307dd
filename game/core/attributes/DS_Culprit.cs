namespace Blastrix;

/// <summary>What the player reads after a wreck: who or what dealt the last hit. Whatever can hurt the unit carries one.</summary>
public class DS_Culprit : DataSet
{
    /// <summary>With its article, to follow "Wrecked by".</summary>
    public string Who = "";
    public Sprite? Face;

    /// <summary>Looks at the effect first, then at who dealt it and its users; null if none of them says.</summary>
    public static DS_Culprit? Of(AttributeModificationArgs hit)
    {
        if (In(hit.Applier) is { } effect) return effect;
        for (var actor = hit.Requester; actor.IsAlive(); actor = actor.UserActor)
            if (In(actor) is { } found) return found;
        return In(hit.RequesterFinalUser);
    }

    static DS_Culprit? In(IActor? actor) => actor.IsAlive() && actor.TryGetDataSet<DS_Culprit>() is { Who: not "" } culprit ? culprit : null;
}

public class MNF_Culprit : TemplateSingleDataManifest<DS_Culprit>;
