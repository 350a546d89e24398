using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The system's default sound output and input. When the user chooses other ones, they are used from then on,
/// also while something plays.</summary>
internal sealed unsafe class SoundDevices : IDisposable
{
    /// <summary>Block size to ask for, in frames. Small blocks have a short delay; the system may still choose larger
    /// ones.</summary>
    private const int BlockFrames = 512;

    /// <summary>The number of frames that PulseAudio buffers. They have to last while a busy computer renders the next
    /// ones.</summary>
    private const int PulseBufferFrames = 2048;

    private const string PulseAudio = "pulseaudio";
    private const string PipeWire = "pipewire";

    /// <summary>If the sound moves to another output within this time after an output was removed, the removed one was
    /// in use.</summary>
    private const double MaxMoveSeconds = 2;

    /// <summary>Several devices often disappear at once, as with a headset. They are read again after this
    /// time.</summary>
    private const double SettleSeconds = 0.2;
    /// <summary>The time after which the names of the devices are read again.</summary>
    private const double ReadNamesSeconds = 1;

    /// <summary>The maximum wait for a sound device to close, which usually takes less.</summary>
    private const int MaxCloseMilliseconds = 200;

    /// <summary>The seconds without a request for samples after which an output counts as hanging. Wireless ones take a
    /// while to start.</summary>
    private const double OutputTimeoutSeconds = 3;

    private readonly Stage _stage;
    private readonly SoundThread _thread = new();
    private readonly MonoDownmix _downmix = new();
    private GCHandle _handle;
    private SDL_AudioStream* _output;
    private SDL_AudioStream* _input;
    private PulseInput? _pulseInput;
    private PulseOutput? _pulseOutput;
    private volatile NullSoundOutput? _nullOutput;
    private volatile DeviceNames _names = DeviceNames.Empty;
    /// <summary>Whether the output has requested samples since the last <see cref="Update"/>.</summary>
    private volatile bool _hasRendered;
    private volatile bool _isInputMissing;
    private volatile bool _isServerMissing;
    private volatile bool _isOutputSilent;
    private bool _isPlaying;
    private bool _isDelayMeasured;

    /// <summary>Whether the output takes samples. Some systems list a device where there is none, which shows only when
    /// something is played.</summary>
    private bool _outputTakesSamples = true;
    private string _outputName;
    private string _formerOutputName = "";
    private string _latestError = "";
    private Task _closing = Task.CompletedTask;
    private Task _delayMeasurement = Task.CompletedTask;
    private double _blockDelaySeconds;
    private double _wirelessDelaySeconds;
    private double _nextNameReadTime;
    private double _lastRenderedAt;
    /// <summary>When the sound last moved to another output, or NaN.</summary>
    private double _outputMovedAt = double.NaN;
    /// <summary>When an output was last removed, or NaN.</summary>
    private double _outputRemovedAt = double.NaN;
    /// <summary>When the devices are closed and opened again.</summary>
    private double _nextRestartTime = double.PositiveInfinity;
    private IReadOnlySet<string> _knownOutputs;
    private float[] _outputBuffer = new float[8192];
    private float[] _inputBuffer = new float[8192];

    public SoundDevices(Stage stage)
    {
        _stage = stage;
        _handle = GCHandle.Alloc(this);
        _thread.TryRun(OpenAudio);
        _outputName = _names.Output;
        _knownOutputs = _names.Outputs;
    }

    public string OutputName => _names.Output;

    public bool HasOutput => _outputTakesSamples && !_isOutputSilent;

    public IReadOnlyList<string> InputNames => _isInputMissing ? [] : _names.Inputs;

    /// <summary>Whether the sound server hasn't answered in time. It may never do so.</summary>
    public bool IsServerHanging => _thread.IsLate;

    private bool HasOutputStream => _output is not null || _pulseOutput is not null;

    private bool HasInput => _input is not null || _pulseInput is not null;

    private static bool IsOnPulseAudio => SDL_GetCurrentAudioDriver() == PulseAudio;

    private static string ProgramName => SDL_GetAppMetadataProperty(SDL_PROP_APP_METADATA_NAME_STRING) ?? "";

    /// <summary>Scaled time, which hardly moves while the window hangs. The devices continue meanwhile, and mustn't
    /// seem to hang themselves.</summary>
    private double Now => _stage.Clock.Time;

    public void SetPlaying(bool on)
    {
        _isPlaying = on;
        _lastRenderedAt = Now;
        // If the server is late, the output may still begin to play.
        SetHasOutput(_thread.TryRun(on ? PlayOutput : PauseOutput) ? HasOutputStream : _outputTakesSamples);
    }

    /// <summary>Opens the microphone. Also returns true if the server is late, since the microphone may still
    /// open.</summary>
    public bool StartListening(int attempt) => !_thread.TryRun(() => OpenInput(attempt)) || HasInput;

    /// <summary>Closes the microphone. If the server is late, <see cref="RestoreRequestedState"/> does so
    /// afterwards.</summary>
    public void StopListening()
    {
        if (!_thread.IsLate)
            CloseInput();
    }

    /// <summary>Adapts to a device that was added, removed or changed. SDL has already moved what plays to another
    /// output, unless there was none.</summary>
    public void OnDeviceChanged(in SDL_AudioDeviceEvent deviceEvent)
    {
        _isInputMissing = false;
        _thread.TryRun(ReadNames);
        if (deviceEvent.type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED)
        {
            _knownOutputs = _knownOutputs.Union(_names.Outputs).ToHashSet();
        }
        else if (deviceEvent.type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED)
        {
            if (IsOnPulseAudio)
                ScheduleRestart();
            else if (deviceEvent.recording)
                _stage.Events.Post(static stage => stage.NotifyMicrophoneLost());
            else
                _outputRemovedAt = Now;
        }

        if (_isPlaying && !HasOutputStream)
            SetPlaying(true);
        else
            _thread.TryRun(UpdateLatency);
        AssumeOutput();
        DetectChanges(hasChanged: true);
    }

    /// <summary>Looks for changes. Called in every frame, since no event comes when the user chooses another
    /// output.</summary>
    public void Update()
    {
        var now = Now;
        if (_thread.TryCatchUp())
            RestoreRequestedState();
        if (now >= _nextRestartTime && !_thread.IsLate)
        {
            _nextRestartTime = double.PositiveInfinity;
            if (_thread.TryRun(ReopenAudio))
                RestoreRequestedState();
        }

        if (now >= _nextNameReadTime)
        {
            _nextNameReadTime = now + ReadNamesSeconds;
            if (_isServerMissing)
                _nextRestartTime = now;
            else
                _thread.StartUnlessBusy(ReadNames);
        }

        DetectChanges(hasChanged: false);
        if (_isPlaying && !_isDelayMeasured && _delayMeasurement.IsCompleted)
        {
            _isDelayMeasured = true;
            _delayMeasurement = Task.Run(MeasureWirelessDelay);
        }

        var hasRendered = _hasRendered;
        if (hasRendered)
        {
            _hasRendered = false;
            _lastRenderedAt = now;
        }

        var isSounding = hasRendered || (_outputTakesSamples && now - _lastRenderedAt < OutputTimeoutSeconds);
        if (_isPlaying && isSounding != _outputTakesSamples)
            SetHasOutput(isSounding);
    }

    public void Dispose()
    {
        _nullOutput?.Dispose();
        StopListening();
        if (_thread.TryRun(CloseAudio))
            _handle.Free();
    }

    /// <summary>Opens SDL's audio, or has it tried again later if the sound server is missing or has no device: another
    /// driver would take the sound card away from the server.</summary>
    private void OpenAudio()
    {
        var output = QueryServer(SDL_GetHint(SDL_HINT_AUDIO_DRIVER));
        if (output != PulseServer.Output.Missing && SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, SDL_GetCurrentAudioDriver());
        else
            WarnOnce("No sound on this machine");
        if (IsOnPulseAudio)
            PulseServer.EnsureAlwaysSink(ProgramName);
        _isServerMissing = output == PulseServer.Output.Missing
            || (SDL_GetCurrentAudioDriver() is null && SDL_GetHint(SDL_HINT_AUDIO_DRIVER) is not null);
        _isOutputSilent = output == PulseServer.Output.Silent;
        _names = DeviceNames.Read();
    }

    private void CloseAudio()
    {
        _pulseOutput?.Close();
        _pulseOutput = null;
        SDL_DestroyAudioStream(_output);
        _output = null;
        CloseInputStream();
        _closing.Wait();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>Closes SDL's audio and opens it again. PulseAudio gives a loudspeaker and a microphone the same number,
    /// and SDL confuses them: when a headset is unplugged, it loses the microphone that is built in. <see
    /// cref="PulseInput"/> continues meanwhile, since a wireless headset would change its mode and back.</summary>
    private void ReopenAudio()
    {
        CloseAudio();
        OpenAudio();
    }

    private void ScheduleRestart() => _nextRestartTime = Now + SettleSeconds;

    private void ReadNames()
    {
        var names = DeviceNames.Read();
        if (names.Output != _names.Output || !names.Outputs.SetEquals(_names.Outputs))
            _isOutputSilent = QueryServer(SDL_GetCurrentAudioDriver()) == PulseServer.Output.Silent;
        _names = names;
    }

    /// <param name="driver">Null if SDL hasn't chosen one yet.</param>
    private static PulseServer.Output QueryServer(string? driver) =>
        driver is null or PulseAudio or PipeWire ? PulseServer.Query(ProgramName) : PulseServer.Output.Unknown;

    private void PlayOutput()
    {
        if (!HasOutputStream && !_isServerMissing && IsOnPulseAudio)
        {
            _pulseOutput = PulseOutput.Open(
                ProgramName, PulseBufferFrames, RenderBlock, () => _stage.Events.Post(_ => ScheduleRestart()));
        }

        if (!HasOutputStream)
            _output = OpenStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &OnOutputNeeded);
        UpdateLatency();
        _pulseOutput?.Play();
        SDL_ResumeAudioStreamDevice(_output);
    }

    private void PauseOutput()
    {
        _pulseOutput?.Pause();
        SDL_PauseAudioStreamDevice(_output);
    }

    private void OpenInput(int attempt)
    {
        // It may be open already, if an earlier attempt was late.
        if (HasInput || _isServerMissing)
            return;
        if (IsOnPulseAudio && PulseInput.Open(
                ProgramName, _stage.Microphone.OnSamples,
                () => _stage.Events.Post(static stage => stage.NotifyMicrophoneLost())) is { } input)
        {
            _pulseInput = input;
            return;
        }

        // Some devices can't be opened twice, not even by the same program.
        _closing.Wait(MaxCloseMilliseconds);
        _input = OpenStream(DeviceNames.ChooseInput(attempt), &OnInputArrived);
        if (_input is not null && SDL_ResumeAudioStreamDevice(_input))
            return;
        CloseInput();
        _isInputMissing = DeviceNames.HasOnlyPlaceholder();
    }

    private void CloseInput()
    {
        _pulseInput?.Close();
        _pulseInput = null;
        CloseInputStream();
    }

    /// <summary>Closes the stream on another thread, since a device that has stopped working may take
    /// seconds.</summary>
    private void CloseInputStream()
    {
        var stream = (nint)_input;
        _input = null;
        if (stream != 0)
            _closing = Task.WhenAll(_closing, Task.Run(() => SDL_DestroyAudioStream((SDL_AudioStream*)stream)));
    }

    /// <summary>Assumes that there is an output while nothing plays. The next sound will show whether there
    /// is.</summary>
    private void AssumeOutput() => _outputTakesSamples |= !_isPlaying;

    /// <summary>Notifies the stage if there is an output now, or none any more. Without one, songs continue in
    /// silence.</summary>
    private void SetHasOutput(bool hasOutput)
    {
        _nullOutput?.Dispose();
        _nullOutput = _isPlaying && !hasOutput ? new NullSoundOutput(_stage.Mixer) : null;
        if (!_isPlaying || _outputTakesSamples == hasOutput)
            return;
        _outputTakesSamples = hasOutput;
        _stage.Events.Post(static stage => stage.NotifySoundDevicesChanged());
    }

    /// <summary>Starts or stops the devices as the application has requested, after they were opened again or the sound
    /// server was late.</summary>
    private void RestoreRequestedState()
    {
        if (!_knownOutputs.IsSubsetOf(_names.Outputs))
            _outputRemovedAt = Now;
        _knownOutputs = _names.Outputs;
        SetPlaying(_isPlaying);
        AssumeOutput();
        _stage.Events.Post(stage =>
        {
            // If there is no microphone, PulseAudio records what the loudspeaker plays.
            if (!HasInput || InputNames.Count == 0)
                stage.NotifyMicrophoneLost();
            else
                stage.Microphone.Refresh();
            if (!stage.Microphone.IsOpen)
                StopListening();
        });
        DetectChanges(hasChanged: true);
    }

    private void DetectChanges(bool hasChanged)
    {
        if (OutputName is var name && name != _outputName)
        {
            // The sound may pass other outputs on its way to the next one.
            // The time is NaN if there was no move, hence the negation.
            if (!(Now - _outputMovedAt < MaxMoveSeconds))
                _formerOutputName = _outputName;
            _outputName = name;
            _outputMovedAt = Now;
            hasChanged = true;
        }

        // An output was removed and the sound has moved, in either order: so the removed one was in use.
        if (Math.Abs(_outputMovedAt - _outputRemovedAt) < MaxMoveSeconds)
        {
            _outputMovedAt = _outputRemovedAt = double.NaN;
            var lost = _formerOutputName;
            _stage.Events.Post(stage => stage.NotifySoundOutputLost(lost));
        }

        if (!hasChanged)
            return;
        _isDelayMeasured = false;
        _stage.Events.Post(static stage => stage.NotifySoundDevicesChanged());
    }

    /// <summary>Updates the mixer's latency, since each device has another block size.</summary>
    private void UpdateLatency()
    {
        SDL_AudioSpec spec;
        int frames;
        if (_pulseOutput is not null)
            _blockDelaySeconds = (double)PulseBufferFrames / Mixer.Rate;
        // SDL buffers a second block.
        else if (_output is not null && SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(_output), &spec, &frames))
            _blockDelaySeconds = 2.0 * frames / Math.Max(1, spec.freq);
        _stage.Mixer.LatencySeconds = Math.Max(_blockDelaySeconds, _wirelessDelaySeconds);
    }

    /// <summary>Adds the delay of wireless headphones to the mixer's latency. Takes almost a second.</summary>
    private void MeasureWirelessDelay()
    {
        _wirelessDelaySeconds = QueryServer(SDL_GetCurrentAudioDriver()) == PulseServer.Output.Audible
            ? PulseDelay.Measure(ProgramName, PulseBufferFrames) : 0;
        _stage.Mixer.LatencySeconds = Math.Max(_blockDelaySeconds, _wirelessDelaySeconds);
    }

    private SDL_AudioStream* OpenStream(
        SDL_AudioDeviceID device, delegate* unmanaged[Cdecl]<nint, SDL_AudioStream*, int, int, void> call)
    {
        if (_isServerMissing)
            return null;
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, $"{BlockFrames}");
        SDL_AudioSpec spec = new() { format = SDL_AUDIO_F32, channels = 2, freq = Mixer.Rate };
        var stream = SDL_OpenAudioDeviceStream(device, &spec, call, GCHandle.ToIntPtr(_handle));
        if (stream is null)
            WarnOnce("A device does not open");
        return stream;
    }

    /// <summary>Logs SDL's error unless it is the same as before, since devices are tried again and again.</summary>
    private void WarnOnce(string problem)
    {
        if (SDL_GetError() is not { } error || error == _latestError)
            return;
        _latestError = error;
        Log.Warning($"[Sound] {problem}: {error}");
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnOutputNeeded(nint self, SDL_AudioStream* stream, int wanted, int total)
    {
        if (wanted > 0 && GCHandle.FromIntPtr(self).Target is SoundDevices devices)
            devices.RenderOutput(stream, wanted / sizeof(float));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnInputArrived(nint self, SDL_AudioStream* stream, int added, int total)
    {
        // A stream that is being closed may still call.
        if (GCHandle.FromIntPtr(self).Target is SoundDevices devices && devices._input == stream)
            devices.ReadInput(stream);
    }

    private void RenderBlock(Span<float> samples)
    {
        _hasRendered = true;
        if (_nullOutput is null)
            _stage.Mixer.Render(samples);
        else
            samples.Clear();
    }

    private void RenderOutput(SDL_AudioStream* stream, int samples)
    {
        // Whole stereo frames have an even number of samples.
        samples += samples & 1;
        if (_outputBuffer.Length < samples)
            _outputBuffer = new float[samples];
        RenderBlock(_outputBuffer.AsSpan(0, samples));
        fixed (float* data = _outputBuffer)
            SDL_PutAudioStreamData(stream, (nint)data, samples * sizeof(float));
    }

    private void ReadInput(SDL_AudioStream* stream)
    {
        fixed (float* data = _inputBuffer)
        {
            while (SDL_GetAudioStreamData(stream, (nint)data, _inputBuffer.Length * sizeof(float)) is > 0 and var bytes)
                _stage.Microphone.OnSamples(_downmix.Mix(_inputBuffer.AsSpan(0, bytes / sizeof(float))));
        }
    }
}
