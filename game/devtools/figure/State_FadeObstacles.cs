namespace Blastrix;

/// <summary>
/// Fades whatever hides the actor from the camera, and what comes too close to the camera. Each object fades by itself, and one with a
/// <see cref="TarvosCharacterDisableObject"/> as a whole. It must follow the states that move the camera.
/// </summary>
public class State_FadeObstacles : MonoStateComponent
{
    /// <summary>In seconds.</summary>
    const float SearchInterval = 0.25f;
    /// <summary>How close an object may come to the camera, and how close a faded one. It would tint the whole picture.</summary>
    const float Nearest = 0.5f, NearestVeil = 2.1f;
    /// <summary>An object only hides the actor if it covers this many of its points.</summary>
    const int MinPoints = 2;

    /// <summary>The head, the shoulders and the hips, from the ground between the feet.</summary>
    static readonly Vector3[] points =
        [new(0, 1.85f, 0), new(0, 1.5f, 0), new(-0.3f, 1.2f, 0), new(0.3f, 1.2f, 0), new(-0.3f, 0.7f, 0), new(0.3f, 0.7f, 0)];

    [Authored] ConfiguredUpdateField _cameraUpdate = new();
    [Authored, Resolved] DSVarGetter<Transform> _camera = new();
    readonly Dictionary<Transform, Obstacle> _obstacles = [];
    readonly Vector3[] _inView = new Vector3[points.Length];
    float _untilSearch;

    protected override void OnEnter()
    {
        base.OnEnter();
        _untilSearch = 0;
        _cameraUpdate.RegisterUpdate(this, OnUpdate);
        UntilExit(() =>
        {
            _cameraUpdate.UnregisterUpdate(this, OnUpdate);
            foreach (var obstacle in _obstacles.Values) obstacle.Show();
            _obstacles.Clear();
        });
    }

    void OnUpdate()
    {
        if ((_untilSearch -= Clock.Delta) <= 0)
        {
            _untilSearch = SearchInterval;
            Search();
        }
        var (eye, across, feet) = (_camera.Value.Position, _camera.Value.Right, Actor.GetFinalMoveTransform().Position);
        for (var i = 0; i < points.Length; i++) _inView[i] = feet + new Vector3(0, points[i].Y, 0) + across * points[i].X;
        foreach (var obstacle in _obstacles.Values)
        {
            var distance = obstacle.DistanceTo(eye);
            var hidesActor = obstacle.Covers(eye, _inView) >= MinPoints;
            if (distance < NearestVeil) obstacle.Show(distance > Nearest && !hidesActor);
            else obstacle.Fade(hidesActor ? 0.25f : 1);
        }
    }

    void Search()
    {
        foreach (var obstacle in _obstacles.Values) obstacle.Solids.Clear();
        foreach (var solid in Objects.FindAll<Solid>())
        {
            if (solid.transform.IsChildOf(Actor.GetFinalMoveTransform())) continue;
            var mark = solid.GetComponentInParent<TarvosCharacterDisableObject>();
            // Scenery that cannot be touched, such as the meadow, has no ink and never hides the actor.
            if (mark is null && solid.Ink == 0) continue;
            var root = mark?.transform ?? solid.transform;
            if (!_obstacles.TryGetValue(root, out var obstacle)) _obstacles.Add(root, obstacle = new(root));
            if (mark is null) obstacle.Solids.Add(solid);
            // Include inactive parts, or they would appear at full opacity on a faded object.
            else if (obstacle.Solids.Count == 0) root.GetComponentsInChildren(obstacle.Solids, includeInactive: true);
        }
    }

    sealed class Obstacle(Transform root)
    {
        /// <summary>In seconds.</summary>
        const float FadeTime = 0.2f;

        public readonly List<Solid> Solids = [];
        /// <summary>Texts and pictures, which disappear at once.</summary>
        readonly List<Renderer> _hidden = [], _shown = [];
        float _opacity = 1;

        public float DistanceTo(Vector3 eye)
        {
            var nearest = float.PositiveInfinity;
            foreach (var solid in Solids)
                if (solid.IsActiveAndEnabled) nearest = Math.Min(nearest, Vector3.Distance(solid.Bounds.ClosestPoint(eye), eye));
            return nearest;
        }

        /// <summary>Returns how many of the places cannot be seen.</summary>
        public int Covers(Vector3 eye, Vector3[] places)
        {
            var covered = 0;
            foreach (var solid in Solids)
            {
                // A ramp only hides feet, but the box around it would hide more.
                if (!solid.IsActiveAndEnabled || solid.Kind == SolidKind.Wedge) continue;
                var around = solid.Bounds;
                for (var i = 0; i < places.Length; i++)
                    if ((covered & 1 << i) == 0 && IsBetween(around, eye, places[i]) && IsBetween(solid, eye, places[i])) covered |= 1 << i;
            }
            return BitOperations.PopCount((uint)covered);
        }

        static bool IsBetween(Solid solid, Vector3 eye, Vector3 place)
        {
            var space = solid.transform;
            return IsBetween(Bounds.FromSize(solid.Center, solid.Size), space.InverseTransformPoint(eye),
                space.InverseTransformPoint(place));
        }

        /// <summary>Returns true if the line from one point to the other goes through the box.</summary>
        static bool IsBetween(Bounds box, Vector3 from, Vector3 to)
        {
            var way = to - from;
            var (near, far) = ((box.Min - from) / way, (box.Max - from) / way);
            var (enter, leave) = (Vector3.Min(near, far), Vector3.Max(near, far));
            return Math.Max(enter.X, Math.Max(enter.Y, Math.Max(enter.Z, 0))) <= Math.Min(leave.X, Math.Min(leave.Y, Math.Min(leave.Z, 1)));
        }

        /// <summary>Continues to fade to an opacity.</summary>
        public void Fade(float goal)
        {
            var step = Clock.Delta / FadeTime;
            SetOpacity(_opacity + Math.Clamp(goal - _opacity, -step, step));
        }

        /// <summary>Shows or hides it at once.</summary>
        public void Show(bool isShown = true) => SetOpacity(isShown ? 1 : 0);

        void SetOpacity(float opacity)
        {
            if (!root.IsAlive()) return;
            _opacity = opacity;
            // Set it even if it has not changed, because some parts may have come back from a pool.
            foreach (var solid in Solids)
                if (solid.IsAlive()) solid.Opacity = opacity;
            if (opacity < 0.7f) HidePictures();
            else ShowPictures();
        }

        void HidePictures()
        {
            root.GetComponentsInChildren(_shown);
            foreach (var part in _shown)
            {
                if (part is Solid || !part.enabled) continue;
                part.enabled = false;
                _hidden.Add(part);
            }
            _shown.Clear();
        }

        void ShowPictures()
        {
            foreach (var part in _hidden)
                if (part.IsAlive()) part.enabled = true;
            _hidden.Clear();
        }
    }
}
