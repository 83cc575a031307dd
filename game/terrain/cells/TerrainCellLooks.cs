namespace Blastrix;

/// <summary>Sets the depth of a shadow at the edge of the ground, so that overlapping shadows do not flicker.</summary>
public class TerrainCellLimitShadow : Component
{
    const float Gap = 0.02f;

    [Authored] int _innerOrder;
    /// <summary>If true, neighbouring rocks alternate between two depths.</summary>
    [Authored] bool _isRock;

    protected override void WhenStarted() =>
        transform.Position = transform.Position.WithZ(-_innerOrder / 100f - Gap - (_isRock ? Gap * (transform.SiblingIndex % 2) : 0));
}

/// <summary>Sets the resolution of a cell's pixels from the quality setting, once, because it cannot change after the first cut.</summary>
public class TerrainCellQuality : Component
{
    const int HighQualityRating = 1;

    [Authored] int _highQualityPixelPerUnit = 45, _lowQualityPixelPerUnit = 30;
    bool _isSet;

    protected override void WhenEnabled()
    {
        if (_isSet || !TryGetComponent<DestructibleRenderer>(out var renderer)) return;
        if (!GlobalDataSets.TryGetDataSet<ICoreApplicationPersistentDataSet>(out var settings)) return;
        renderer.PixelsPerUnit = settings.RenderQualityRatingValue == HighQualityRating ? _highQualityPixelPerUnit
            : _lowQualityPixelPerUnit;
        _isSet = true;
    }
}
