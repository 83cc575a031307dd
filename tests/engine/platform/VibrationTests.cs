namespace Engine.Tests;

public class VibrationTests
{
    sealed class Broken : IVibrator
    {
        public int Calls;
        public bool HasAmplitudeControl => true;
        public void Play(ReadOnlySpan<long> milliseconds, ReadOnlySpan<int> strengths) => Calls++;
        public void Play(ReadOnlySpan<long> milliseconds) => Calls++;
        public void Play(VibrationEffect effect) => throw new InvalidOperationException("the motor is stuck");
        public void Cancel() => Calls++;
    }

    [Fact]
    public void Without_a_vibrator_and_with_a_broken_one_calls_return_quietly()
    {
        ExpectError("the motor is stuck");
        Statics.Reset();
        Everything();
        Assert.False(Vibration.HasAmplitudeControl);

        var device = new Broken();
        Vibration.Device = device;
        Everything();
        Assert.True(Vibration.HasAmplitudeControl);
        Assert.Equal(3, device.Calls);
        Statics.Reset();

        static void Everything()
        {
            Vibration.Play([0, 20], [0, 255]);
            Vibration.Play([0, 20]);
            Vibration.Play(VibrationEffect.Thud);
            Vibration.Cancel();
        }
    }
}
