/*
 * Drives the library through the static functions of EntryPoints, which use integer handles and
 * report failures by result codes and the log callback. A typical test constructs an instance,
 * enables it, feeds it by SampleInput.Write, and destroys it. SampleInput and the log callback are
 * static and thus shared between tests, so the constructor sets them anew for each one. Pinned
 * buffers are freed only after the analysers that write to them are destroyed.
 */
using System.Runtime.InteropServices;
using Support.Sounds;
using static Cairnel.EntryPoints;

namespace Cairnel.Tests;

/// <summary>Calls the library by its entry points: handles, results, parameters and callbacks.</summary>
public sealed class EntryPointTests : IDisposable
{
    private readonly List<string> _errors = [];

    public EntryPointTests()
    {
        // Analyses then run within Write, so that results can be checked right after it. One test
        // switches this off, and the constructor restores it for the next.
        SampleInput.IsSynchronous = true;
        Cairnel_SetLogCallback(_errors.Add);
    }

    public void Dispose() => Cairnel_SetLogCallback(null);

    [Fact]
    public void DetectsAPitchWhileTheClassifierIsEnabled()
    {
        var classifier = PitchClassifier_Construct(512);
        Assert.Equal(0, NativeComponent_OnEnable(classifier));
        SampleInput.Write(WaveguideString.Play(new Pluck { Note = 60, Seconds = 0.5 }).WithStruckLevel(0.1));
        Assert.Equal(60, AudioComponent_GetParameter(classifier, Parameter.F0), 0.02);

        Assert.Equal(0, NativeComponent_OnDisable(classifier));
        SampleInput.Write(WaveguideString.Play(new Pluck { Note = 67, Seconds = 0.5 }).WithStruckLevel(0.1));
        // The disabled classifier ignores note 67 and keeps its last result.
        Assert.Equal(60, AudioComponent_GetParameter(classifier, Parameter.F0), 0.02);
        Assert.Equal(0, NativeComponent_Destroy(classifier));
        Assert.Empty(_errors);
    }

    [Fact]
    public void NeedsTheMicrophoneWhileAnyInstanceIsEnabled()
    {
        var changes = new List<bool>();
        SampleInput.WantedChanged += changes.Add;
        nint first = PitchClassifier_Construct(512), second = PitchClassifier_Construct(256);
        NativeComponent_OnEnable(first);
        NativeComponent_OnEnable(second);
        NativeComponent_OnDisable(first);
        Assert.Equal([true], changes);
        // The second instance is still enabled, so destroying it has to release the microphone as
        // disabling would.
        NativeComponent_Destroy(second);
        NativeComponent_Destroy(first);
        // This removes the handler although changes.Add creates a new delegate, because delegates
        // with the same target and method are equal.
        SampleInput.WantedChanged -= changes.Add;
        Assert.Equal([true, false], changes);
    }

    [Fact]
    public void AnAnalyserReceivesFullBuffersWhileItIsEnabled()
    {
        var calls = new List<string>();
        var buffer = GCHandle.Alloc(new float[1024], GCHandleType.Pinned);
        var samples = (float[])buffer.Target!;
        var analyser = ManagedAudioAnalyzer_Construct(7,
            (user, rate) => calls.Add($"begin {user} {rate}"),
            user => calls.Add($"end {user}"),
            (user, frames) => calls.Add($"{user} {frames} {samples[0]} {samples[1023]}"),
            buffer.AddrOfPinnedObject(), 1024, 44100, 1);
        NativeComponent_OnEnable(analyser);
        SampleInput.Write([.. Enumerable.Range(0, 3000).Select(i => (float)i)]);
        NativeComponent_OnDisable(analyser);
        SampleInput.Write(new float[3000]);
        NativeComponent_Destroy(analyser);
        buffer.Free();
        // Of the 3,000 samples, two full buffers of 1,024 are delivered. The remaining 952 never
        // fill a third, and disabling discards them instead of passing on a partial buffer.
        Assert.Equal(["begin 7 44100", "7 1024 0 1023", "7 1024 1024 2047", "end 7"], calls);
    }

    [Fact]
    public void CallsDoNotWaitForARunningAnalysis()
    {
        SampleInput.IsSynchronous = false;
        using var returned = new ManualResetEventSlim();
        using var processed = new ManualResetEventSlim();
        var wasFree = false;
        var buffer = GCHandle.Alloc(new float[64], GCHandleType.Pinned);
        var classifier = PitchClassifier_Construct(512);
        var analyser = ManagedAudioAnalyzer_Construct(0, (_, _) => { }, _ => { }, (_, _) =>
        {
            // Holds the analysis until the test has made its calls. If one of them waited for the
            // analysis, returned would not be set in time, and Wait would give false after 10
            // seconds.
            wasFree = returned.Wait(TimeSpan.FromSeconds(10));
            processed.Set();
        }, buffer.AddrOfPinnedObject(), 64, 44100, 1);
        NativeComponent_OnEnable(classifier);
        NativeComponent_OnEnable(analyser);
        SampleInput.Write(new float[64]);
        // No pitch has been found yet, which reads as -1.
        Assert.Equal(-1, AudioComponent_GetParameter(classifier, Parameter.F0));
        // Five seconds of input pile up behind the blocked callback, which must be reported once
        // and not for each lost piece.
        SampleInput.Write(new float[5 * SampleInput.Rate]);
        Assert.Contains("a second behind", Assert.Single(_errors));
        returned.Set();
        processed.Wait();
        NativeComponent_Destroy(analyser);
        NativeComponent_Destroy(classifier);
        buffer.Free();
        Assert.True(wasFree);
    }

    [Fact]
    public void AFailingCallbackIsReportedAndDoesNotAffectOthers()
    {
        var buffer = GCHandle.Alloc(new float[64], GCHandleType.Pinned);
        var heard = 0;
        nint Construct(Action<nint, int> process) => ManagedAudioAnalyzer_Construct(0, (_, _) => { }, _ => { }, process,
            buffer.AddrOfPinnedObject(), 64, 44100, 1);
        // The failing analyser is enabled before the working one, whose callback must still run
        // exactly once.
        var broken = Construct((_, _) => throw new InvalidOperationException("broken ear"));
        var sound = Construct((_, _) => heard++);
        NativeComponent_OnEnable(broken);
        NativeComponent_OnEnable(sound);
        SampleInput.Write(new float[64]);
        NativeComponent_Destroy(broken);
        NativeComponent_Destroy(sound);
        buffer.Free();
        Assert.Equal(1, heard);
        Assert.Contains("broken ear", Assert.Single(_errors));
    }

    [Fact]
    public void ReportsInvalidArguments()
    {
        Assert.Equal(0, PitchClassifier_Construct(0));
        Assert.Equal(0, ManagedAudioAnalyzer_Construct(0, (_, _) => { }, _ => { }, (_, _) => { }, 0, 1024, 44100, 1));
        Assert.NotEqual(0, NativeComponent_OnEnable(0));
        Assert.NotEqual(0, NativeComponent_Destroy(12345));
        // Each of the four calls must log one error: a hop of 0, a null buffer, a null handle and
        // a handle that was never given out.
        Assert.Equal(4, _errors.Count);
    }
}
