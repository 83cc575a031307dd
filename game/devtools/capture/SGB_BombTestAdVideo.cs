/*
 * Stages a row of units, each with a bomb of its own, and fires them one after another.
 * OnGameModeStart readies the units and starts MainRoutine, whose first Space only puts both
 * cameras at the first unit; each later one travels to a unit and then calls Fire. The two cameras
 * take turns: the one without a follow body makes the journeys, and the other takes over at the
 * end where a setup asks for it.
 */
namespace Blastrix.VideoAd;

/// <summary>The bomb test: with each press of Space, the camera moves to the next unit in the row, which then fires its bomb.</summary>
public class SGB_BombTestAdVideo : AmbrelGameModeBehaviour
{
    const int Stock = 5;

    [Authored] DSVarGetter<Transform?> _cameraTarget = DSVarGetter<Transform?>.SingleGlobal();
    [Authored] AdBombTestVideoSetup[] _bombTestDatas = [];
    [Authored] RigCamera _cameraWithFollowBody;
    /// <summary>The camera that moves from unit to unit.</summary>
    [Authored] RigCamera _cameraWithNoFollowBody;
    [Authored] float _cameraMoveDuration = 2;
    [Authored] Vector3 _cameraDistance = new(0, 2, -20);
    [Authored] Ease _ease = Ease.InOutQuad;
    [Authored] float _explosionDelayAfterCameraMove = 0.5f;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        _cameraTarget.GetDataSet(null);
        // The units are initialized and begun before their data sets are used. The bomb is both
        // listed and selected, and its count is set to five without a save.
        foreach (var test in _bombTestDatas)
        {
            test.BlastrixActor.InitializeIfNot();
            test.BlastrixActor.BeginIfNot();
            test.BlastrixActor.GetDataSet<IInventory>().SetItemCount(test.TestedBombKey, Stock, saveImmediately: false);
            var slots = test.BlastrixActor.GetDataSet<DS_Blastrix>();
            slots.SelectedBombKeys.Add(test.TestedBombKey);
            slots.SelectedBombKey = test.TestedBombKey;
        }
        StartRoutine(MainRoutine());
    }

    IEnumerator MainRoutine()
    {
        while (!Keyboard.WasPressed(Key.Space)) yield return null;
        // This check comes before the first element is read, which would throw on an empty array.
        if (_bombTestDatas.Length == 0) yield break;
        var first = _bombTestDatas[0].BlastrixActor.MovementTransform;
        _cameraWithNoFollowBody.transform.Position = _cameraWithFollowBody.transform.Position = first.Position + _cameraDistance;
        _cameraTarget.Value = first;
        DisableFollowBody();
        // Lets the frame of the first press pass, or the same press would also send the camera off
        // in the loop below.
        yield return null;

        foreach (var test in _bombTestDatas)
        {
            while (!Keyboard.WasPressed(Key.Space)) yield return null;
            var unit = test.BlastrixActor.MovementTransform;
            DisableFollowBody();
            var target = unit.Position + _cameraDistance;
            Log.Info($"Moving camera to: {target} blastrix position: {unit.Position}");
            _cameraWithNoFollowBody.transform.MoveTo(target, _cameraMoveDuration).Eased(_ease);
            _cameraTarget.Value = _cameraWithFollowBody.Follow = unit;
            // With the default values this is 2 + 0.5 = 2.5 seconds. Space isn't read meanwhile,
            // so a press during the journey doesn't skip ahead to the next unit.
            yield return Wait.Seconds(_cameraMoveDuration + _explosionDelayAfterCameraMove);

            // The following camera starts from where the moving one has stopped, so that the
            // picture doesn't jump when they are swapped.
            _cameraWithFollowBody.transform.Position = _cameraWithNoFollowBody.transform.Position;
            if (test.CameraFollowActor)
            {
                EnableFollowBody();
                Log.Info("Camera follow enabled.");
            }
            Fire(test);
        }
    }

    static void Fire(AdBombTestVideoSetup test)
    {
        var unit = test.BlastrixActor;
        // The blueprint is fetched without using up the stock. If there is none, this unit doesn't
        // fire, and the routine goes on to the next one.
        if (!unit.GetDataSet<IBlastrixBombBlueprintController>().TryGetBombBlueprint(test.TestedBombKey, consume: false, out var bomb))
            return;
        var launcher = unit.GetDataSet<DS_BlastrixUsablesController>().ControllerInstances[test.TestedBombKey];
        GlobalDataSets.GetDataSet<EnCameraDataset>().DefaultFollowedTransform = unit.MovementTransform;
        unit.GetDataSet<IBlastrixExplosionController>().TryExplode(new()
        {
            UseRequestedBombBlueprint = bomb,
            Direction = Vector3.UnitY,
            CustomUser = launcher,
            Requester = launcher,
            UsedBombItemKeyProvider = test.TestedBombKey,
            ByPassCooldown = true,
        }, out _);
    }

    void DisableFollowBody()
    {
        // One camera goes on before the other goes off, here and in EnableFollowBody, so that
        // there is no moment without either.
        _cameraWithNoFollowBody.sceneObject.SetActive(true);
        _cameraWithFollowBody.sceneObject.SetActive(false);
    }

    void EnableFollowBody()
    {
        _cameraWithFollowBody.Offset = _cameraDistance;
        _cameraWithFollowBody.sceneObject.SetActive(true);
        _cameraWithNoFollowBody.sceneObject.SetActive(false);
    }
}
