using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The machine's default output and input. They follow the person's choice, also while something
/// plays.</summary>
internal sealed unsafe class SoundDevices : IDisposable
{
    /// <summary>Small blocks answer quickly; the system may still choose larger ones. PulseAudio keeps no other sound
    /// in store than this one block, which has to last while a busy computer makes the next.</summary>
    private const int BlockFrames = 512, OnlyBlockFrames = 2048;

    private const string PulseAudio = "pulseaudio", PipeWire = "pipewire";

    /// <summary>In seconds.</summary>
    private const double AtOnce = 2;

    /// <summary>In seconds. What is unplugged is often several devices at once.</summary>
    private const double Settled = 0.2;

    /// <summary>In milliseconds; longer than a sound device takes to close.</summary>
    private const int MaxClosing = 200;

    /// <summary>In seconds. An output that asks for no sound for so long hangs; wireless ones take their time to
    /// begin.</summary>
    private const double MaxBreath = 3;

    private readonly Stage _stage;
    private readonly SoundServer _server = new();
    private GCHandle _self;
    private SDL_AudioStream* _output;
    private SDL_AudioStream* _input;
    private PulseInput? _pulseInput;
    private volatile NullSoundOutput? _silence;
    private volatile DeviceNames _names = DeviceNames.None;
    private volatile bool _hasAsked, _inputIsMissing, _isAway, _playsToNobody;
    private bool _isOn, _isMeasured;

    /// <summary>Some systems name a device where there is none, so that only playing tells.</summary>
    private bool _isSounding = true;
    private string _outputName, _formerOutputName = "";
    private string _complaint = "";
    private Task _closing = Task.CompletedTask, _measuring = Task.CompletedTask;
    private double _blockDelay, _farDelay;
    private double _readAgainAt, _askedAt;
    private double _movedAt = double.NaN;
    private double _goneAt = double.NaN;
    private double _beginAnewAt = double.PositiveInfinity;
    private IReadOnlySet<string> _outputs;
    private float[] _buffer = new float[8192];
    private float[] _heard = new float[8192];

    public SoundDevices(Stage stage)
    {
        _stage = stage;
        _self = GCHandle.Alloc(this);
        _server.Ask(Begin);
        (_outputName, _outputs) = (_names.Output, _names.Outputs);
    }

    public string OutputName => _names.Output;

    public bool HasOutput => _isSounding && !_playsToNobody;

    public IReadOnlyList<string> InputNames => _inputIsMissing ? [] : _names.Inputs;

    /// <summary>Whoever else waits for the devices waits for ever.</summary>
    public bool Hangs => _server.IsLate;

    private bool HasInput => _input is not null || _pulseInput is not null;

    private static bool IsOnPulseAudio => SDL_GetCurrentAudioDriver() == PulseAudio;

    private static string ProgramName => SDL_GetAppMetadataProperty(SDL_PROP_APP_METADATA_NAME_STRING) ?? "";

    /// <summary>In seconds, hardly any while the window itself stands still: the devices go on meanwhile.</summary>
    private double Now => _stage.Clock.Time;

    public void Play(bool on)
    {
        _isOn = on;
        _askedAt = Now;
        // One that takes its time to open may still begin.
        Sound(_server.Ask(on ? PlayOutput : RestOutput) ? _output is not null : _isSounding);
    }

    /// <summary>True also for one that takes its time to open: it gives no sound yet.</summary>
    public bool Listen(int attempt) => !_server.Ask(() => OpenInput(attempt)) || HasInput;

    /// <summary>One that is just being opened is closed after that.</summary>
    public void StopListening()
    {
        if (!_server.IsLate)
            CloseInput();
    }

    /// <summary>A device has come, gone or changed. What plays has moved to the next one by itself, unless there was
    /// none.</summary>
    public void Follow(in SDL_AudioDeviceEvent notice)
    {
        _inputIsMissing = false;
        _server.Ask(ReadNames);
        if (notice.type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED)
            _outputs = _outputs.Union(_names.Outputs).ToHashSet();
        else if (notice.type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED)
            if (IsOnPulseAudio)
                _beginAnewAt = Now + Settled;
            else if (notice.recording)
                _stage.Events.Post(static stage => stage.TellMicrophoneLost());
            else
                _goneAt = Now;
        if (_isOn && _output is null)
            Play(true);
        else
            _server.Ask(Measure);
        Hope();
        Look(hasChanged: true);
    }

    /// <summary>To be called in every frame, for when the person chooses another output no notice comes.</summary>
    public void Watch()
    {
        var now = Now;
        if (_server.CatchesUp())
            Settle();
        if (now >= _beginAnewAt && !_server.IsLate)
        {
            _beginAnewAt = double.PositiveInfinity;
            if (_server.Ask(BeginAnew))
                Settle();
        }

        if (now >= _readAgainAt)
        {
            _readAgainAt = now + 1;
            if (_isAway)
                _beginAnewAt = now;
            else
                _server.Begin(ReadNames);
        }

        Look(hasChanged: false);
        if (_isOn && !_isMeasured && _measuring.IsCompleted)
            (_isMeasured, _measuring) = (true, Task.Run(MeasureWay));
        var hasAsked = _hasAsked;
        if (hasAsked)
            (_hasAsked, _askedAt) = (false, now);
        var isSounding = hasAsked || _isSounding && now - _askedAt < MaxBreath;
        if (_isOn && isSounding != _isSounding)
            Sound(isSounding);
    }

    public void Dispose()
    {
        _silence?.Dispose();
        StopListening();
        if (_server.Ask(End))
            _self.Free();
    }

    /// <summary>A sound server that has gone for a moment is waited for: whoever took the sound card itself meanwhile
    /// would keep it from the server. So is one that has no device yet.</summary>
    private void Begin()
    {
        var output = AskServer(SDL_GetHint(SDL_HINT_AUDIO_DRIVER));
        if (output != PulseServer.Output.Missing && SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, SDL_GetCurrentAudioDriver());
        else
            Complain("No sound on this machine");
        if (IsOnPulseAudio)
            PulseServer.KeepDevice(ProgramName);
        _isAway = output == PulseServer.Output.Missing
            || SDL_GetCurrentAudioDriver() is null && SDL_GetHint(SDL_HINT_AUDIO_DRIVER) is not null;
        _playsToNobody = output == PulseServer.Output.Silent;
        _names = DeviceNames.Read();
    }

    private void End()
    {
        SDL_DestroyAudioStream(_output);
        _output = null;
        CloseStream();
        _closing.Wait();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>PulseAudio gives a loudspeaker and a microphone the same number, and SDL then takes one for the other:
    /// whoever unplugs a headset loses the microphone that is built in. Asked anew, it finds what there is. Whoever
    /// listens goes on meanwhile: a wireless headset changes for that, and would change back.</summary>
    private void BeginAnew()
    {
        End();
        Begin();
    }

    private void ReadNames()
    {
        var names = DeviceNames.Read();
        if (names.Output != _names.Output || !names.Outputs.SetEquals(_names.Outputs))
            _playsToNobody = AskServer(SDL_GetCurrentAudioDriver()) == PulseServer.Output.Silent;
        _names = names;
    }

    /// <param name="driver">None if SDL has yet to choose one.</param>
    private static PulseServer.Output AskServer(string? driver) =>
        driver is null or PulseAudio or PipeWire ? PulseServer.Ask(ProgramName) : PulseServer.Output.Unknown;

    private void PlayOutput()
    {
        if (_output is null)
            _output = Open(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, 2, &Pull);
        Measure();
        SDL_ResumeAudioStreamDevice(_output);
    }

    private void RestOutput() => SDL_PauseAudioStreamDevice(_output);

    /// <summary>One that came late is there already.</summary>
    private void OpenInput(int attempt)
    {
        if (HasInput || _isAway)
            return;
        if (IsOnPulseAudio && PulseInput.Open(
                ProgramName, _stage.Microphone.Hear,
                () => _stage.Events.Post(static stage => stage.TellMicrophoneLost())) is { } input)
        {
            _pulseInput = input;
            return;
        }

        // Two can't have some devices at once, not even the same program.
        _closing.Wait(MaxClosing);
        _input = Open(DeviceNames.Input(attempt), 1, &Take);
        if (_input is not null && SDL_ResumeAudioStreamDevice(_input))
            return;
        CloseInput();
        _inputIsMissing = DeviceNames.HasOnlyPlaceholder();
    }

    private void CloseInput()
    {
        _pulseInput?.Close();
        _pulseInput = null;
        CloseStream();
    }

    /// <summary>A device that gives no more sound may take seconds to close.</summary>
    private void CloseStream()
    {
        var stream = (nint)_input;
        _input = null;
        if (stream != 0)
            _closing = Task.WhenAll(_closing, Task.Run(() => SDL_DestroyAudioStream((SDL_AudioStream*)stream)));
    }

    /// <summary>Whoever waits for an output has to play once more to know whether it has come.</summary>
    private void Hope() => _isSounding |= !_isOn;

    /// <summary>Tells whether there is an output. Without one, songs go on in silence.</summary>
    private void Sound(bool hasOutput)
    {
        _silence?.Dispose();
        _silence = _isOn && !hasOutput ? new NullSoundOutput(_stage.Mixer) : null;
        if (!_isOn || _isSounding == hasOutput)
            return;
        _isSounding = hasOutput;
        _stage.Events.Post(static stage => stage.TellSoundDevices());
    }

    /// <summary>The devices were asked anew, or answer at last: what is wanted may be another than they do.</summary>
    private void Settle()
    {
        if (!_outputs.IsSubsetOf(_names.Outputs))
            _goneAt = Now;
        _outputs = _names.Outputs;
        Play(_isOn);
        Hope();
        _stage.Events.Post(stage =>
        {
            // Without any microphone, PulseAudio goes on with what the loudspeaker plays.
            if (!HasInput || InputNames.Count == 0)
                stage.TellMicrophoneLost();
            else
                stage.Microphone.Refresh();
            if (!stage.Microphone.IsOpen)
                StopListening();
        });
        Look(hasChanged: true);
    }

    private void Look(bool hasChanged)
    {
        if (OutputName is var name && name != _outputName)
        {
            // On its way to the next one, the sound may pass others.
            if (!(Now - _movedAt < AtOnce))
                _formerOutputName = _outputName;
            (_outputName, _movedAt, hasChanged) = (name, Now, true);
        }

        // One went and what plays moved, in either order: so that was the one that was heard.
        if (Math.Abs(_movedAt - _goneAt) < AtOnce)
        {
            _movedAt = _goneAt = double.NaN;
            var lost = _formerOutputName;
            _stage.Events.Post(stage => stage.TellSoundOutputLost(lost));
        }

        if (!hasChanged)
            return;
        _isMeasured = false;
        _stage.Events.Post(static stage => stage.TellSoundDevices());
    }

    /// <summary>Other devices have other blocks.</summary>
    private void Measure()
    {
        SDL_AudioSpec spec;
        int frames;
        if (_output is not null && SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(_output), &spec, &frames))
            _blockDelay = (IsOnPulseAudio ? 1.0 : 2.0) * frames / Math.Max(1, spec.freq);
        _stage.Mixer.Latency = Math.Max(_blockDelay, _farDelay);
    }

    /// <summary>Takes its time.</summary>
    private void MeasureWay()
    {
        _farDelay = AskServer(SDL_GetCurrentAudioDriver()) == PulseServer.Output.Heard
            ? PulseDelay.Measure(ProgramName, OnlyBlockFrames) : 0;
        _stage.Mixer.Latency = Math.Max(_blockDelay, _farDelay);
    }

    private SDL_AudioStream* Open(
        SDL_AudioDeviceID device, int channels, delegate* unmanaged[Cdecl]<nint, SDL_AudioStream*, int, int, void> call)
    {
        if (_isAway)
            return null;
        SDL_SetHint(
            SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES,
            $"{(device == SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK && IsOnPulseAudio ? OnlyBlockFrames : BlockFrames)}");
        SDL_AudioSpec spec = new() { format = SDL_AUDIO_F32, channels = channels, freq = Mixer.Rate };
        var stream = SDL_OpenAudioDeviceStream(device, &spec, call, GCHandle.ToIntPtr(_self));
        if (stream is null)
            Complain("A device does not open");
        return stream;
    }

    /// <summary>Devices are tried again and again, which the log need not repeat.</summary>
    private void Complain(string trouble)
    {
        if (SDL_GetError() is { } complaint && complaint != _complaint)
            Log.Warning($"[Sound] {trouble}: {_complaint = complaint}");
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Pull(nint self, SDL_AudioStream* stream, int wanted, int total)
    {
        if (wanted > 0 && GCHandle.FromIntPtr(self).Target is SoundDevices devices)
            devices.Put(stream, wanted / sizeof(float));
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Take(nint self, SDL_AudioStream* stream, int added, int total)
    {
        // One that is being closed is heard no more.
        if (GCHandle.FromIntPtr(self).Target is SoundDevices devices && devices._input == stream)
            devices.Hear(stream);
    }

    private void Put(SDL_AudioStream* stream, int samples)
    {
        _hasAsked = true;
        if (_silence is not null)
            return;
        samples += samples & 1;
        if (_buffer.Length < samples)
            _buffer = new float[samples];
        _stage.Mixer.Render(_buffer.AsSpan(0, samples));
        fixed (float* data = _buffer)
            SDL_PutAudioStreamData(stream, (nint)data, samples * sizeof(float));
    }

    private void Hear(SDL_AudioStream* stream)
    {
        fixed (float* data = _heard)
            while (SDL_GetAudioStreamData(stream, (nint)data, _heard.Length * sizeof(float)) is > 0 and var bytes)
                _stage.Microphone.Hear(_heard.AsSpan(0, bytes / sizeof(float)));
    }
}
