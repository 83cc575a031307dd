/*
 * Plays scripted clips, each written as an iterator. OnEnter starts the one that StepsOf picks,
 * next to Delayed, which sets the first Power and coin counts. A clip waits for the release of the
 * unit, for keys or for areas, and in between changes the inventory, cameras and scene objects.
 * WinTripleBombs and WinAfterShow are endings that several clips share. A key counts as pressed
 * for its whole frame, so two waits for the same key need a frame between them, or one press would
 * pass both.
 */
namespace Blastrix.VideoAd;

/// <summary>The sequences that end with a reward and a level-up.</summary>
public partial class VideoAdControlState
{
    [Authored] SceneObject _ad5Box, _ad5LevelUpVFX;
    [Authored] RigCamera _ad6Camera;
    [Authored] SceneObject _ad6Box, _ad6LevelUpVFX;
    [Authored] RigCamera _ad7Camera;
    [Authored] SceneObject _ad7Box_1, _ad7Box_2, _ad7Box_3;
    /// <summary>
    /// Played again for each of the three boxes, whereas the effects given to Flourish are switched
    /// on once.
    /// </summary>
    [Authored] ParticleSystem _ad7LevelUpVFX;
    [Authored] SceneObject _ad8Box, _ad8LevelUpVFX;
    [Authored] SceneObject _ad9Box, _ad9LevelUpVFX;
    [Authored] SceneObject _ad10Box, _ad10LevelUpVFX;
    [Authored] SceneObject _ad11Box, _ad11LevelUpVFX;
    [Authored] SceneObject _ad14Box, _ad14LevelUpVFX;
    [Authored] SceneObject _ad15Box, _ad15LevelUpVFX;
    [Authored] Actor _ad15ScaryChest;
    /// <summary>
    /// Its first child must have a RectTransform: Ad15 casts it and animates it as the face.
    /// </summary>
    [Authored] SceneObject _scarePanel;
    [Authored] AudioSource _scareSound;
    [Authored] Trigger2DFilter _ad19CameraBox, _ad19CameraBox2;
    [Authored] RigCamera _ad19Camera;
    /// <summary>
    /// Cascade sorts this array in place by height, so the authored order does not matter.
    /// </summary>
    [Authored] Actor[] _ad19Bombs = [];
    [Authored] SceneObject _ad19Box, _ad19LevelUpVFX;
    [Authored] Actor[] _ad20Bombs = [];
    [Authored] RigCamera _ad20Camera;
    [Authored] SceneObject _ad20Box, _ad20LevelUpVFX;
    [Authored] ItemKeyProvider _ad22GivenShell;
    [Authored] TimelineDirector _ad22Timeline;
    [Authored] SceneObject _ad22SceneObject, _ad22LevelUpVFX;

    /// <summary>A weak unit gets its strength back, then triple bombs.</summary>
    IEnumerator Ad5() => WinTripleBombs(_ad5Box, _ad5LevelUpVFX);

    /// <summary>
    /// Takes two cues: the first replaces the staged Power with _bombLevel, the second swaps the
    /// box for ten triple bombs.
    /// </summary>
    IEnumerator WinTripleBombs(SceneObject box, SceneObject levelUp)
    {
        yield return null;
        yield return Released(3);
        // Delayed writes _bombLevel after two frames. At least four have passed here, so this
        // value is the later one and stays.
        Power = 10;
        yield return Pressed(Key.Space);
        yield return null;
        Power = _bombLevel;
        yield return Pressed(Key.Space);
        GiveAndSelect(_tripleBombKey, 10);
        box.SetActive(false);
        yield return null;
        SnapSkin();
        _textNotification.SetActive(false);
        Power++;
        // Sets the final count whatever it was before: with a _bombLevel of 4, Power goes from 4
        // to 5 and then to 7.
        Power = _bombLevel + 3;
        Flourish(levelUp);
    }

    /// <summary>
    /// A single cue brings the whole reward. Power is not put back to _bombLevel, so it rises from
    /// the staged 20 to 21.
    /// </summary>
    IEnumerator Ad6()
    {
        yield return null;
        yield return Released();
        _ad6Camera.Priority = 11;
        yield return Released(3);
        Power = 20;
        yield return Pressed(Key.Space);
        _ad6Camera.Priority = 0;
        GiveAndSelect(_tripleBombKey, 20);
        _ad6Box.SetActive(false);
        SnapSkin();
        Power++;
        Flourish(_ad6LevelUpVFX);
    }

    /// <summary>Three boxes, one after the other.</summary>
    IEnumerator Ad7()
    {
        yield return null;
        yield return Released();
        _ad7Camera.Priority = 11;
        yield return Released(3);
        yield return Pressed(Key.Space);
        _ad7Camera.Priority = 0;
        SnapSkin();
        Shake();
        Open(_ad7Box_1, _tripleBombKey);
        yield return null;
        yield return Pressed(Key.Space);
        Open(_ad7Box_2, _shotgun);
        yield return null;
        yield return Pressed(Key.Space);
        Open(_ad7Box_3, _well);
        yield return null;
        yield return null;
        yield return CameraMovesOn();
        // If the camera changes its target during these frames, the next wait starts from the new
        // target and needs yet another change.
        for (var frame = 0; frame < 3; frame++) yield return null;
        yield return CameraMovesOn();
        foreach (var radar in _radarRenderers) radar.enabled = false;

        // Each call starts another two-second Follow on the same effect. If boxes open faster than
        // that, the timers overlap, but they all move it to the unit.
        void Open(SceneObject box, ItemKeyProvider bomb)
        {
            _openSound.Play();
            box.SetActive(false);
            GiveAndSelect(bomb, 20);
            _ad7LevelUpVFX.Play();
            Follow(_ad7LevelUpVFX.transform);
        }
    }

    /// <summary>Waits until the camera follows something else.</summary>
    IEnumerator CameraMovesOn()
    {
        // Read once, when the wait begins, so only a later change ends it.
        var followed = _cameraFollow.Value;
        while (_cameraFollow.Value == followed) yield return null;
    }

    /// <summary>
    /// With a _bombLevel of 4, Power is 15 until the cue, then 4, and 5 one frame later.
    /// </summary>
    IEnumerator Ad8()
    {
        yield return null;
        yield return Released(3);
        Power = 15;
        yield return Pressed(Key.Space);
        Power = _bombLevel;
        yield return null;
        SnapSkin();
        _ad8Box.SetActive(false);
        Power++;
        Flourish(_ad8LevelUpVFX);
    }

    /// <summary>Ore sticks to the unit until the cue.</summary>
    IEnumerator Ad9()
    {
        yield return null;
        yield return Released(3);
        while (!Keyboard.WasPressed(Key.Space))
        {
            // Place is read anew in each frame, so the collecting moves along with the unit.
            CollectResources(Place);
            yield return null;
        }
        yield return null;
        _ad9Box.SetActive(false);
        Power++;
        Flourish(_ad9LevelUpVFX);
    }

    IEnumerator Ad10()
    {
        yield return null;
        yield return Released(3);
        yield return Pressed(Key.Space);
        yield return null;
        SnapSkin();
        // Only adds the saws; the selected bomb stays as it is, unlike with GiveAndSelect.
        Give(_saw, 10);
        _ad10Box.SetActive(false);
        Power++;
        Flourish(_ad10LevelUpVFX);
    }

    /// <summary>The unit can only fall until the cue, and then chooses a bomb.</summary>
    IEnumerator Ad11()
    {
        yield return null;
        yield return Released(3);
        yield return Pressed(Key.Space);
        yield return null;
        // Taken after the first cue. The loop writes back X alone, so the height stays free to
        // change.
        var x = Body.Position.X;
        while (!Keyboard.WasPressed(Key.Space))
        {
            Body.Position = Body.Position with { X = x };
            yield return null;
        }
        yield return Pressed(Key.X);
        _ad11Box.SetActive(false);
        Power++;
        Flourish(_ad11LevelUpVFX);
        yield return Wait.Seconds(1);
        ToggleableRequestProvider.OpenToggleable(_bombSelectMenu);
    }

    /// <summary>The unit gets its saw blades.</summary>
    IEnumerator Ad14()
    {
        yield return null;
        yield return Pressed(Key.Space);
        yield return null;
        // Without a skin or blades only this part is skipped; the box still goes and Power still
        // rises.
        if (Skin?.SawBlades is { } blades)
        {
            var holder = blades.transform.GetChild(0);
            holder.GetChild(0).sceneObject.SetActive(true);
            // Hides the holder's own renderer only, so its first child can still be seen once the
            // holder is active.
            holder.GetComponent<Renderer>()?.enabled = false;
            holder.sceneObject.SetActive(true);
        }
        _ad14Box.SetActive(false);
        Power++;
        Flourish(_ad14LevelUpVFX);
    }

    /// <summary>After the reward, a chest scares the player.</summary>
    IEnumerator Ad15()
    {
        yield return WinTripleBombs(_ad15Box, _ad15LevelUpVFX);
        var chest = _ad15ScaryChest.GetDataSet<DS_ItemChest>();
        while (!chest.IsOpened) yield return null;
        Log.Info("opened");
        yield return Wait.Seconds(0.25f);
        _scarePanel.SetActive(true);
        var face = (RectTransform)_scarePanel.transform.GetChild(0);
        // The face starts over the chest and then moves to its anchor. It has its full size after
        // 0.05 seconds, half the time of the move.
        face.Position = _canvasDataset.Required.GetWorldToCanvasOrientatedWorldPosition(_ad15ScaryChest.transform.Position, Camera.Main);
        face.LocalScale = Vector3.Zero;
        face.ScaleTo(1, 0.05f).Eased(Ease.OutBounce);
        face.MoveAnchoredTo(Vector2.Zero, 0.1f);
        _scareSound.Play();
    }

    /// <summary>The camera follows a pile of bombs as soon as the unit reaches the first area.</summary>
    IEnumerator Ad19()
    {
        yield return null;
        yield return Released(3);
        yield return Triggered(_ad19CameraBox);
        _ad19Camera.Priority = 99;
        yield return null;
        yield return Pressed(Key.Space);
        yield return null;
        yield return Cascade(_ad19Bombs, _ad19Camera);
        yield return null;
        // Space can stand in for the second area, so the clip takes three presses, or two if the
        // unit gets there first.
        yield return Triggered(_ad19CameraBox2, orKey: Key.Space);
        yield return null;
        _ad19Camera.Priority = 0;
        yield return Pressed(Key.Space);
        yield return WinAfterShow(_ad19Box, _ad19LevelUpVFX);
    }

    IEnumerator Ad20()
    {
        yield return null;
        yield return Released(4);
        yield return Pressed(Key.Space);
        yield return null;
        // Cascade only changes what the camera follows; its priority stays as authored, while Ad19
        // raises it first.
        yield return Cascade(_ad20Bombs, _ad20Camera);
        yield return null;
        yield return Pressed(Key.Space);
        yield return WinAfterShow(_ad20Box, _ad20LevelUpVFX);
    }

    IEnumerator Ad22()
    {
        yield return null;
        // Sets the count instead of subtracting, so the clip begins with none, whatever OnEnter
        // has stocked.
        DefaultPlayerInventory.SetItemCount(_ad22GivenShell, 0, saveImmediately: false);
        yield return Released(4);
        yield return Pressed(Key.Space);
        while (_ad22Timeline.IsPlaying) yield return null;
        // Waits for the end of the timeline, or it would vanish in the middle of the show. If
        // nothing is playing at the cue, this comes at once.
        _ad22SceneObject.SetActive(false);
        yield return WinAfterShow(null, _ad22LevelUpVFX);
    }

    /// <summary>
    /// Waits for no cue of its own, so callers do that first. The box may be null, as in Ad22, and
    /// Power ends at _bombLevel + 3.
    /// </summary>
    IEnumerator WinAfterShow(SceneObject? box, SceneObject levelUp)
    {
        yield return null;
        GiveAndSelect(_tripleBombKey, 10);
        box?.SetActive(false);
        yield return null;
        SnapSkin();
        Power = _bombLevel + 3;
        Flourish(levelUp);
    }
}
