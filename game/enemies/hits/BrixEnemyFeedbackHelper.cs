namespace Blastrix;

/// <summary>Shows a hit on any enemy of the scene: a white flash, a squash, and optionally a camera shake and a freeze frame.</summary>
public class BrixEnemyFeedbackHelper : NonPersistentSingleton<BrixEnemyFeedbackHelper>
{
    const float RampTime = 0.1f, Resting = 1, Brightest = 2;

    public static readonly int ColorMultiplier = PropertyId.Of("_ColorMultiplier");

    /// <summary>Resolved on the enemy.</summary>
    [Authored] DSGetter<RendererDataset> _rendererData = new();
    [Authored] FeedbackPlayer _hitFeedBack;
    [Authored] FeedbackPlayer _cameraShakeFeedback;

    readonly List<Flash> _flashes = [];
    readonly PropertySet _properties = new();

    protected override void OnInitialize() { }

    protected override void WhenTicked()
    {
        for (var i = _flashes.Count - 1; i >= 0; i--)
            if (!Advance(_flashes[i])) _flashes.RemoveAt(i);
    }

    protected override void WhenDisabled()
    {
        foreach (var flash in _flashes) Show(flash, Resting);
        _flashes.Clear();
    }

    public void PlayHitFeedback(IActor actor, float cameraShakeImpulse, bool freezeFrame)
    {
        var renderer = _rendererData.GetDataSet(actor)!.Renderer;
        MaterialFlickToWhite(renderer);
        foreach (var step in _hitFeedBack.Steps)
            if (step is CameraImpulseStep impulse) impulse.AmplitudeGain = cameraShakeImpulse;
        // Squash the sprite, not the body, whose collider would sink into the ground.
        PlayHitFeedback(renderer?.transform, null, freezeFrame, cameraShake: true);
    }

    /// <summary>Plays the feedback without the flash; the material is ignored.</summary>
    public void PlayHitFeedback(Transform? stretchTransform, Material? flickMaterial, bool freezeFrame, bool cameraShake)
    {
        foreach (var step in _hitFeedBack.Steps)
            switch (step)
            {
                case SquashStep squash: squash.Target = stretchTransform; break;
                case CameraImpulseStep: step.IsActive = cameraShake; break;
                case FreezeFrameStep: step.IsActive = freezeFrame; break;
            }
        _hitFeedBack.Play();
    }

    public void CameraShake(float cameraShakeImpulse, float duration)
    {
        foreach (var step in _cameraShakeFeedback.Steps)
            if (step is CameraImpulseStep impulse) (impulse.AmplitudeGain, impulse.SustainTime) = (cameraShakeImpulse, duration);
        _cameraShakeFeedback.Play();
    }

    /// <summary>Flashes the renderer and all its children. A running flash continues from its current brightness.</summary>
    public void MaterialFlickToWhite(Renderer? renderer)
    {
        if (!renderer.IsAlive()) return;
        var flash = _flashes.Find(running => running.Root == renderer);
        if (flash is null) _flashes.Add(flash = new(renderer));
        (flash.From, flash.Age) = (flash.Value, 0);
        Advance(flash);
    }

    bool Advance(Flash flash)
    {
        var share = (flash.Age += Clock.Delta) / RampTime;
        Show(flash, share < 1 ? float.Lerp(flash.From, Brightest, share) : float.Lerp(Brightest, Resting, (share - 1).Clamp01()));
        return share < 2;
    }

    void Show(Flash flash, float value)
    {
        flash.Value = value;
        foreach (var part in flash.Parts)
        {
            if (!part.IsAlive()) continue;
            part.GetProperties(_properties);
            // Remove the override at rest, so that the parts can be batched again.
            if (value == Resting) _properties.Remove(ColorMultiplier);
            else _properties.SetFloat(ColorMultiplier, value);
            part.SetProperties(_properties);
        }
    }

    sealed class Flash(Renderer root)
    {
        public readonly Renderer Root = root;
        public readonly Renderer[] Parts = root.GetComponentsInChildren<Renderer>(includeInactive: true);
        public float From, Age, Value = Resting;
    }
}
