using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine;

/// <summary>The system's sound output, which requests the mixed samples. If there is none, the game runs without sound.</summary>
public static unsafe class Loudspeaker
{
    static Task _opening = Task.CompletedTask;
    static AudioStream _stream;
    static bool _wasStill;

    /// <summary>Opens the output in the background, because drivers can be slow.</summary>
    public static void Open()
    {
        var mixer = Sound.Mixer; // this registers a loop callback, which is only allowed on the main thread
        _opening = Task.Run(() => Guard.Run(Start, mixer));
    }

    static void Start(SoundMixer mixer)
    {
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady()) return;

        ClipMaker.IsHeard = true;
        _stream = Raylib.LoadAudioStream(SoundMixer.Rate, 32, 2);
        Raylib.SetAudioStreamCallback(_stream, &Fill);
        mixer.IsPulled = true;
        Raylib.PlayAudioStream(_stream);
    }

    public static void Close()
    {
        _opening.Wait();
        if (!Sound.Mixer.IsPulled) return;

        ClipMaker.IsHeard = Sound.Mixer.IsPulled = false;
        Raylib.UnloadAudioStream(_stream);
        Raylib.CloseAudioDevice();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(void* buffer, uint frames)
    {
        var stereo = new Span<float>(buffer, (int)frames * 2);
        try
        {
            // When the game is stopped because it is minimised, its sound stops too.
            var isStill = App.StandsStill;
            if (isStill && _wasStill) stereo.Clear();
            else Sound.Mixer.Mix(stereo);

            if (isStill != _wasStill)
                for (var i = 0; i < stereo.Length; i++)
                    stereo[i] *= isStill ? 1 - (float)i / stereo.Length : (float)i / stereo.Length;
            _wasStill = isStill;
        }
        catch (Exception error)
        {
            // Exceptions must not reach the driver.
            stereo.Clear();
            Log.Exception(error);
        }
    }
}
