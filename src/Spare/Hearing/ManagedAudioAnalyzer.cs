using System.Runtime.InteropServices;
using global::Cairnel;

namespace Modules.Audio;

/// <summary>Analyses the samples of the microphone in managed code. Subclasses override the three handlers, which are
/// called on the thread of the audio library.</summary>
public abstract class ManagedAudioAnalyzer : NativeComponent
{
    public const int BufferSize = 1024;

    private const int SampleRate = 44100;

    /// <summary>The buffer to which the library writes, pinned in memory.</summary>
    private readonly float[] _inputBuffer = GC.AllocateArray<float>(BufferSize, pinned: true);
    private GCHandle _self;

    protected virtual void OnBegin(float sampleRate) { }

    protected virtual void OnProcess(float[] buffer, int frameCount) { }

    protected virtual void OnEnd() { }

    protected override nint NativeConstructor()
    {
        _self = GCHandle.Alloc(this);
        return EntryPoints.ManagedAudioAnalyzer_Construct(
            GCHandle.ToIntPtr(_self), static (user, rate) => FromHandle(user)?.OnBegin(rate),
            static user => FromHandle(user)?.OnEnd(), static (user, frames) => FromHandle(user)?.Process(frames),
            Marshal.UnsafeAddrOfPinnedArrayElement(_inputBuffer, 0), BufferSize, SampleRate, 1);
    }

    protected override void DestroyStep()
    {
        base.DestroyStep();
        if (_self.IsAllocated)
            _self.Free();
    }

    private static ManagedAudioAnalyzer? FromHandle(nint user) =>
        GCHandle.FromIntPtr(user).Target as ManagedAudioAnalyzer;

    private void Process(int frames) => OnProcess(_inputBuffer, frames);
}
