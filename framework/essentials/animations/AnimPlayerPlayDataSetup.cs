namespace Norvane;

/// <summary>An animation that many actors share. Each gets its own pooled play data.</summary>
public class AnimPlayerPlayDataSetup : DataAsset
{
    [Inlined, Authored] AnimPlayerPlayData _animPlayerPlayData = new();
    /// <summary>Factors for the curves with the same IDs.</summary>
    public List<MagnitudeEntry> Magnitudes = [];
    public RootMotionCurveData RootMotionCurveData = new();
    public bool PlayDataUsesCustomRootMotion;

    public AnimPlayerPlayDataSetup Self => this;
    /// <summary>The original from which all play data is copied.</summary>
    public AnimPlayerPlayData PlayData => _animPlayerPlayData;
    public ITransition? AssetTransition => PlayData.AnimPlayerTransition;

    public AnimPlayerPlayData CreatePlayDataInstance()
    {
        var instance = PlayData.CreateInstanceCopy();
        instance.UseCustomRootMotion = PlayDataUsesCustomRootMotion;
        return instance;
    }

    public AnimPlayerPlayData GetPooledInstance() =>
        ClassPoolDictionary<AnimPlayerPlayDataSetup, AnimPlayerPlayDataPool, AnimPlayerPlayData>.Retrieve(this)!;

    public void ReturnPooledInstance(AnimPlayerPlayData playData) =>
        ClassPoolDictionary<AnimPlayerPlayDataSetup, AnimPlayerPlayDataPool, AnimPlayerPlayData>.Return(this, playData);

    /// <summary>Sets the curves of the play data to those with these names plus ".x", ".y", ".z" and, for the rotation, ".w".</summary>
    public void SetCurvesToPlayData(string rootTName, string rootQName)
    {
        foreach (var entry in RootMotionCurveData.Curves)
        {
            PlayData.HasRootMotionData = true;
            var place = PlayData.CustomRootT ??= new();
            var turn = PlayData.CustomRootQ ??= new();
            var curve = Stretch(entry.Curve, Magnitudes.Find(magnitude => magnitude.ID == entry.ID)?.Magnitude ?? 0);
            if (entry.ID == rootTName + ".x") place.X = curve;
            else if (entry.ID == rootTName + ".y") place.Y = curve;
            else if (entry.ID == rootTName + ".z") place.Z = curve;
            else if (entry.ID == rootQName + ".x") turn.X = curve;
            else if (entry.ID == rootQName + ".y") turn.Y = curve;
            else if (entry.ID == rootQName + ".z") turn.Z = curve;
            else if (entry.ID == rootQName + ".w") turn.W = curve;
        }
    }

    // 0 means that no factor is set.
    static AnimationCurve Stretch(AnimationCurve curve, float magnitude)
    {
        var factor = magnitude == 0 ? 1 : magnitude;
        var stretched = new AnimationCurve([.. curve.Keys.Select(key => new Keyframe(key.Time, key.Value * factor))]);
        for (var i = 0; i < stretched.Length; i++) stretched.SmoothTangents(i, 0);
        return stretched;
    }
}

public class MagnitudeEntry
{
    public string ID = "";
    public float Magnitude;
}

/// <summary>The root motion of a figure, with one curve for each component.</summary>
public class RootMotionCurveData
{
    public List<CurveDataEntry> Curves = [];
}

public class CurveDataEntry
{
    public string ID = "";
    public AnimationCurve Curve = new();
}

public class AnimPlayerPlayDataPool : ClassPool<AnimPlayerPlayDataSetup, AnimPlayerPlayData>
{
    protected override AnimPlayerPlayData CloneOperation() => _key.CreatePlayDataInstance();
}

/// <summary>Fills the pools of play data in advance.</summary>
[Toolkit]
public class AnimPlayerPlayDataPoolDictionaryInitializer : Component
{
    [Authored] List<ClassPoolInitializeArgs<AnimPlayerPlayDataSetup, AnimPlayerPlayData>> _initializeArgs = [];

    protected override void WhenCreated() =>
        ClassPoolDictionary<AnimPlayerPlayDataSetup, AnimPlayerPlayDataPool, AnimPlayerPlayData>.Initialize(_initializeArgs);
}
