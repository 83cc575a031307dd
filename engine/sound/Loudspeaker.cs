using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine;

/// <summary>The machine's sound output, which pulls the mix. Without one the game runs on in silence.</summary>
public static unsafe class Loudspeaker
{
    static Task opening = Task.CompletedTask;
    static AudioStream stream;
    static bool wasStill;

    /// <summary>Opens the output beside the game, since drivers take their time.</summary>
    public static void Open()
    {
        var mixer = Sound.Mixer; // hangs itself into the loop, which only the main thread may do
        opening = Task.Run(() => Guard.Run(Start, mixer));
    }

    static void Start(SoundMixer mixer)
    {
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady()) return;

        ClipMaker.IsHeard = true;
        stream = Raylib.LoadAudioStream(SoundMixer.Rate, 32, 2);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        mixer.IsPulled = true;
        Raylib.PlayAudioStream(stream);
    }

    public static void Close()
    {
        opening.Wait();
        if (!Sound.Mixer.IsPulled) return;

        ClipMaker.IsHeard = Sound.Mixer.IsPulled = false;
        Raylib.UnloadAudioStream(stream);
        Raylib.CloseAudioDevice();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(void* buffer, uint frames)
    {
        var stereo = new Span<float>(buffer, (int)frames * 2);
        try
        {
            // A minimised game stands still, and so does its sound.
            var isStill = App.StandsStill;
            if (isStill && wasStill) stereo.Clear();
            else Sound.Mixer.Mix(stereo);

            if (isStill != wasStill)
                for (var i = 0; i < stereo.Length; i++)
                    stereo[i] *= isStill ? 1 - (float)i / stereo.Length : (float)i / stereo.Length;
            wasStill = isStill;
        }
        catch (Exception error)
        {
            // Nothing may leave towards the driver.
            stereo.Clear();
            Log.Exception(error);
        }
    }
}
