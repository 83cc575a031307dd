namespace Engine;

/// <summary>
/// Records the window and the game's sound to a folder until it is disposed: the pictures as <c>0001.qoi</c> and so on, and <c>sound.wav</c>.
/// The music is left out, because it is added when the film is cut.
/// </summary>
sealed class FilmRecorder : IDisposable
{
    const int FrameRate = 60;

    readonly string folder;
    readonly int framesPerPicture;
    readonly float musicVolume = AudioMixer.Main.Music.Volume;
    readonly SoundRecorder sound = new();
    int frames;

    /// <param name="picturesPerSecond">A divisor of 60.</param>
    public FilmRecorder(string folder, int picturesPerSecond)
    {
        (this.folder, framesPerPicture) = (folder, FrameRate / picturesPerSecond);
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        AudioMixer.Main.Music.Volume = float.MinValue;
    }

    /// <summary>Called in each frame.</summary>
    public void TakePicture()
    {
        if (frames % framesPerPicture == 0) Drawing.TakeScreenshot(Path.Combine(folder, $"{frames / framesPerPicture + 1:0000}.qoi"));
        frames++;
    }

    public void Dispose()
    {
        sound.Dispose();
        AudioMixer.Main.Music.Volume = musicVolume;
        WaveFile.Save(Path.Combine(folder, "sound.wav"), sound.Samples);
    }
}
