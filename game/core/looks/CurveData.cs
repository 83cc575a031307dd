namespace Blastrix;

/// <summary>A curve that several can name.</summary>
public class CurveData : DataAsset
{
    public AnimationCurve SerializedData = new();

    public AnimationCurve Data => SerializedData;
}
