namespace Blastrix;

/// <summary>A curve that several assets can share.</summary>
[Toolkit]
public class CurveData : DataAsset
{
    public AnimationCurve SerializedData = new();

    public AnimationCurve Data => SerializedData;
}
