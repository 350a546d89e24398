namespace Engine;

public interface IMicrophoneListener
{
    /// Mono samples at `Microphone.Rate`, on the device's thread: take them and return.
    void Hear(ReadOnlySpan<float> samples);
}
