namespace Blastrix.RenderFeatures;

/// <summary>The shader tags that a pass draws. A shader without <c>#pragma tag</c> has the first one.</summary>
[Flags]
public enum LightModeTags
{
    None = 0, SRPDefaultUnlit = 1, UniversalForward = 2, UniversalForwardOnly = 4, LightweightForward = 8, DepthNormals = 16,
    DepthOnly = 32,
    Standard = SRPDefaultUnlit | UniversalForward | UniversalForwardOnly | LightweightForward,
}

/// <summary>A keyword that a pass sets for all shaders, before or after it draws.</summary>
public struct GlobalKeyword()
{
    public enum Mode { None = 0, Enable = 1, Disable = 2 }

    public string Name = "";
    public bool Disabled;
    public Mode BeforeRenderMode, AfterRenderMode;

    public readonly void Apply(Mode mode)
    {
        if (Disabled || mode == Mode.None) return;
        Material.Shared.SetFloat(Name, mode switch
        {
            Mode.Enable => 1,
            Mode.Disable => 0,
            _ => throw new ArgumentOutOfRangeException(nameof(mode), mode, $"Unknown mode for the keyword {Name}."),
        });
    }
}

/// <summary>Which objects a pass draws into its texture, and how.</summary>
public class ObjectPassSettings
{
    /// <summary>Replaces the material of every object drawn.</summary>
    public Material? Material;
    /// <summary>Applied to the finished texture.</summary>
    public Material? BlitMaterial;
    public int RenderQueueLowerBound;
    /// <summary>The queue of a material is 3000 by default, so only materials with a lower one are drawn.</summary>
    public int RenderQueueUpperBound = 2499;
    public LayerMask LayerMask = ~0;
    public string TextureName = "_MyTexture";
    public LightModeTags LightMode = LightModeTags.Standard;
    public GlobalKeyword[] GlobalShaderKeywords = [];

    (LightModeTags Of, List<string>? Names) _tags;

    public List<string> LightModeShaderTags
    {
        get
        {
            if (_tags.Names is not null && _tags.Of == LightMode) return _tags.Names;
            _tags = (LightMode, []);
            for (var tag = LightModeTags.SRPDefaultUnlit; tag <= LightModeTags.DepthOnly; tag = (LightModeTags)((int)tag << 1))
                if (LightMode.HasFlag(tag)) _tags.Names.Add(tag.ToString());
            return _tags.Names;
        }
    }

    public (int From, int To) RenderQueueRange => (RenderQueueLowerBound, RenderQueueUpperBound);

    /// <summary>Draws the objects into the texture <see cref="TextureName"/>, which stays allocated for later passes.</summary>
    internal RenderTexture Draw(RenderFrame frame, int downSample, bool isPixelated)
    {
        var (width, height) = (Math.Max(1, frame.Picture.Width / downSample), Math.Max(1, frame.Picture.Height / downSample));
        var texture = frame.Allocate(TextureName, width, height, isPixelated);

        foreach (var keyword in GlobalShaderKeywords) keyword.Apply(keyword.BeforeRenderMode);
        frame.DrawObjects(texture, new(LayerMask, RenderQueueRange.From, RenderQueueRange.To, LightModeShaderTags), Material);
        if (BlitMaterial is not null)
        {
            var processed = frame.Borrow(width, height, isPixelated);
            frame.Copy(texture, processed, BlitMaterial);
            frame.Copy(processed, texture);
        }
        foreach (var keyword in GlobalShaderKeywords) keyword.Apply(keyword.AfterRenderMode);
        return texture;
    }
}
