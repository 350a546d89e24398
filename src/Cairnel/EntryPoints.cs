namespace Cairnel;

/// <summary>The operations that the library offers, under the names and with the plain arguments of a C interface.
/// Instances are handles, 0 is none; a result of 0 is success, everything else went wrong and was reported to the log
/// callback.</summary>
public static class EntryPoints
{
    public const int Failed = 1;

    /// <summary>Reports every error as one line of text, from whichever thread met it.</summary>
    public static void Cairnel_SetLogCallback(Action<string>? callback) => Errors.Callback = callback;

    /// <param name="hopSize">Samples from one analysis to the next.</param>
    /// <returns>A classifier that listens while it is enabled; its parameters are <see cref="Parameter"/>.</returns>
    public static nint PitchClassifier_Construct(int hopSize) =>
        Instances.Add(() => new PitchClassifier(hopSize, EchoReference.Application));

    /// <summary>An analyser whose arithmetic is the caller's own. All callbacks come on the analysis thread.</summary>
    /// <param name="user">Handed to every callback.</param>
    /// <param name="begin">Called with the sample rate when the instance is enabled.</param>
    /// <param name="end">Called when it is disabled.</param>
    /// <param name="process">Called with a count of frames each time the buffer has been filled.</param>
    /// <param name="buffer">Where the samples go; it must stay there until the instance is destroyed.</param>
    /// <param name="bufferSize">Floats in the buffer.</param>
    /// <param name="sampleRate">Only <see cref="SampleInput.Rate"/> is offered.</param>
    /// <param name="channels">Only 1 is offered.</param>
    public static nint ManagedAudioAnalyzer_Construct(nint user, Action<nint, float> begin, Action<nint> end,
        Action<nint, int> process, nint buffer, int bufferSize, int sampleRate, int channels) =>
        Instances.Add(() =>
        {
            if (buffer == 0 || bufferSize <= 0 || sampleRate != SampleInput.Rate || channels != 1)
            {
                throw new ArgumentException(
                    $"no analyser for {bufferSize} floats at {buffer}, {sampleRate} Hz, {channels} channels");
            }
            return new ManagedAnalyser(user, begin, end, process, buffer, bufferSize);
        });

    public static int NativeComponent_OnEnable(nint instance) => Instances.Do(instance, AnalysisThread.Start);

    /// <summary>When it returns, the instance no longer listens and makes no more callbacks.</summary>
    public static int NativeComponent_OnDisable(nint instance) => Instances.Do(instance, AnalysisThread.Stop);

    public static int NativeComponent_Destroy(nint instance) => Instances.Remove(instance);

    public static void AudioComponent_SetParameter(nint instance, int index, float value) =>
        Instances.Find(instance)?.Set(index, value);

    /// <summary>Reads what the last finished analysis found; never waits for one that is under way.</summary>
    public static float AudioComponent_GetParameter(nint instance, int index) =>
        Instances.Find(instance)?.Get(index) ?? 0;
}
