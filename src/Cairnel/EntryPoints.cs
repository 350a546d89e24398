namespace Cairnel;

/// <summary>The functions of the library, with the names and plain types of a C interface. Instances are handles, where
/// 0 is invalid. A result of 0 is success; errors are reported to the log callback.</summary>
public static class EntryPoints
{
    public const int Failed = 1;

    /// <summary>Sets the callback for errors. It gets one line of text, on any thread.</summary>
    public static void Cairnel_SetLogCallback(Action<string>? callback) => ErrorReporter.Callback = callback;

    /// <summary>Creates a pitch classifier, which listens while it is enabled. Its parameters are in <see
    /// cref="Parameter"/>.</summary>
    /// <param name="hopSize">The number of samples between two analyses.</param>
    /// <returns>The handle.</returns>
    public static nint PitchClassifier_Construct(int hopSize) =>
        InstanceTable.Add(() => new PitchClassifier(hopSize, EchoReference.Application));

    /// <summary>Creates an analyser that passes the samples to the caller. All callbacks run on the analysis
    /// thread.</summary>
    /// <param name="user">A value of the caller, which is passed to every callback.</param>
    /// <param name="begin">Called with the sample rate when the instance is enabled.</param>
    /// <param name="end">Called when it is disabled.</param>
    /// <param name="process">Called with the number of frames each time the buffer is full.</param>
    /// <param name="buffer">Receives the samples. It has to stay valid until the instance is destroyed.</param>
    /// <param name="bufferSize">The number of floats in the buffer.</param>
    /// <param name="sampleRate">Has to be <see cref="SampleInput.Rate"/>.</param>
    /// <param name="channels">Has to be 1.</param>
    public static nint ManagedAudioAnalyzer_Construct(nint user, Action<nint, float> begin, Action<nint> end,
        Action<nint, int> process, nint buffer, int bufferSize, int sampleRate, int channels) =>
        InstanceTable.Add(() =>
        {
            if (buffer == 0 || bufferSize <= 0 || sampleRate != SampleInput.Rate || channels != 1)
            {
                throw new ArgumentException(
                    $"no analyser for {bufferSize} floats at {buffer}, {sampleRate} Hz, {channels} channels");
            }
            return new ManagedAnalyser(user, begin, end, process, buffer, bufferSize);
        });

    public static int NativeComponent_OnEnable(nint instance) => InstanceTable.Invoke(instance, AnalysisThread.Start);

    /// <summary>Disables an instance. When it returns, the instance makes no more callbacks.</summary>
    public static int NativeComponent_OnDisable(nint instance) => InstanceTable.Invoke(instance, AnalysisThread.Stop);

    public static int NativeComponent_Destroy(nint instance) => InstanceTable.Remove(instance);

    public static void AudioComponent_SetParameter(nint instance, int index, float value) =>
        InstanceTable.Find(instance)?.Set(index, value);

    /// <summary>Reads a parameter of the last finished analysis, without waiting for a running one.</summary>
    public static float AudioComponent_GetParameter(nint instance, int index) =>
        InstanceTable.Find(instance)?.Get(index) ?? 0;

    /// <summary>Reads successive read-only parameters, all of the same analysis.</summary>
    /// <param name="instance">The handle.</param>
    /// <param name="index">The index of the first one.</param>
    /// <param name="values">Receives them.</param>
    public static void AudioComponent_GetParameters(nint instance, int index, Span<float> values) =>
        InstanceTable.Find(instance)?.Get(index, values);
}
