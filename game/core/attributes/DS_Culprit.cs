namespace Blastrix;

/// <summary>The name shown in "Wrecked by …" after the unit's last hit. Everything that can damage the unit has one.</summary>
public class DS_Culprit : DataSet
{
    /// <summary>With its article, such as "a spider".</summary>
    public string Who = "";
    public Sprite? Face;

    /// <summary>Looks at the effect, then at its requester and that one's users. Returns null if none of them has a name.</summary>
    public static DS_Culprit? Of(AttributeModificationArgs hit)
    {
        if (In(hit.Applier) is { } effect) return effect;
        for (var actor = hit.Requester; actor.IsAlive(); actor = actor.UserActor)
            if (In(actor) is { } found) return found;
        return In(hit.RequesterFinalUser);
    }

    static DS_Culprit? In(IActor? actor) =>
        actor.IsAlive() && actor.TryGetDataSet<DS_Culprit>() is { Who: not "" } culprit ? culprit : null;
}

public class MNF_Culprit : TemplateSingleDataManifest<DS_Culprit>;
