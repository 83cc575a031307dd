namespace Engine;

/// <summary>
/// Records the window and the game's sound to a folder until it is disposed: the pictures as <c>0001.qoi</c> and so on, and
/// <c>sound.wav</c>. The music is left out, because it is added when the film is cut.
/// </summary>
sealed class FilmRecorder : IDisposable
{
    const int FrameRate = 60;

    readonly string _folder;
    readonly int _framesPerPicture;
    readonly float _musicVolume = AudioMixer.Main.Music.Volume;
    readonly SoundRecorder _sound = new();
    int _frames;

    /// <param name="picturesPerSecond">A divisor of 60.</param>
    public FilmRecorder(string folder, int picturesPerSecond)
    {
        (_folder, _framesPerPicture) = (folder, FrameRate / picturesPerSecond);
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        AudioMixer.Main.Music.Volume = float.MinValue;
    }

    /// <summary>Called in each frame.</summary>
    public void TakePicture()
    {
        if (_frames % _framesPerPicture == 0) Drawing.TakeScreenshot(Path.Combine(_folder, $"{_frames / _framesPerPicture + 1:0000}.qoi"));
        _frames++;
    }

    public void Dispose()
    {
        _sound.Dispose();
        AudioMixer.Main.Music.Volume = _musicVolume;
        WaveFile.Save(Path.Combine(_folder, "sound.wav"), _sound.Samples);
    }
}
