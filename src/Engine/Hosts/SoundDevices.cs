using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The machine's default output and input. They follow the person's choice, also while something
/// plays.</summary>
internal sealed unsafe class SoundDevices : IDisposable
{
    /// <summary>Small blocks answer quickly; the system may still choose larger ones.</summary>
    private const string BlockFrames = "512";

    /// <summary>In seconds.</summary>
    private const double AtOnce = 2;

    /// <summary>In seconds. What is unplugged is often several devices at once.</summary>
    private const double Settled = 0.2;

    /// <summary>In milliseconds; longer than a sound device takes to close.</summary>
    private const int LongestFreeze = 200;

    private readonly Stage _stage;
    private GCHandle _self;
    private SDL_AudioStream* _output;
    private SDL_AudioStream* _input;
    private SilentOutput? _silence;
    private bool _isOn, _inputIsMissing;
    private string _outputName;
    private string _complaint = "";
    private Task _closing = Task.CompletedTask;
    private double _lookAgainAt;
    private double _movedAt = double.NaN;
    private double _goneAt = double.NaN;
    private double _beginAnewAt = double.PositiveInfinity;
    private HashSet<string?> _outputs = [];
    private float[] _buffer = new float[8192];
    private float[] _heard = new float[8192];

    public SoundDevices(Stage stage)
    {
        _stage = stage;
        _self = GCHandle.Alloc(this);
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, BlockFrames);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            Log.Warning("[Sound] No sound on this machine: " + SDL_GetError());
        _outputName = OutputName;
        _outputs = OutputNames();
    }

    public string OutputName => SDL_GetAudioDeviceName(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK) ?? "";

    /// <summary>Some systems name a device where there is none, so that only playing tells.</summary>
    public bool HasOutput { get; private set; } = true;

    /// <summary>The default device answers with the name of the one that it stands for.</summary>
    public IReadOnlyList<string> InputNames
    {
        get
        {
            using var devices = SDL_GetAudioRecordingDevices();
            if (devices is null || devices.Count == 0 || _inputIsMissing)
                return [];
            List<string> names = [SDL_GetAudioDeviceName(SDL_AUDIO_DEVICE_DEFAULT_RECORDING) ?? ""];
            for (var i = 0; i < devices.Count; i++)
                if (SDL_GetAudioDeviceName(devices[i]) is { } name && !names.Contains(name))
                    names.Add(name);
            return names;
        }
    }

    public void Play(bool on)
    {
        _isOn = on;
        _silence?.Dispose();
        _silence = null;
        if (_output is null && on)
            _output = Open(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, 2, &Pull);
        if (on && HasOutput != _output is not null)
        {
            HasOutput = _output is not null;
            _stage.Events.Post(static stage => stage.TellSoundDevices());
        }

        if (_output is null)
        {
            _silence = on ? new SilentOutput(_stage.Mixer) : null;
            return;
        }

        Measure();
        if (on)
            SDL_ResumeAudioStreamDevice(_output);
        else
            SDL_PauseAudioStreamDevice(_output);
    }

    public bool Listen(int attempt)
    {
        // Two can't have some devices at once, not even the same program.
        _closing.Wait(LongestFreeze);
        _input = Open(Input(attempt), 1, &Take);
        if (_input is not null && SDL_ResumeAudioStreamDevice(_input))
            return true;
        StopListening();
        _inputIsMissing = HasOnlyPlaceholder();
        return false;
    }

    /// <summary>A device that was pulled out and is back can be there twice, and the default one is the dead one.
    /// Another microphone than the person's own is never taken.</summary>
    private static SDL_AudioDeviceID Input(int attempt)
    {
        using var devices = SDL_GetAudioRecordingDevices();
        var name = SDL_GetAudioDeviceName(SDL_AUDIO_DEVICE_DEFAULT_RECORDING);
        List<SDL_AudioDeviceID> alike = [SDL_AUDIO_DEVICE_DEFAULT_RECORDING];
        for (var i = 0; i < devices?.Count; i++)
            if (SDL_GetAudioDeviceName(devices[i]) == name)
                alike.Add(devices[i]);
        return alike[attempt % alike.Count];
    }

    /// <summary>ALSA has a default device also where there is no card, and only then nothing besides.</summary>
    private static bool HasOnlyPlaceholder()
    {
        using var devices = SDL_GetAudioRecordingDevices();
        return SDL_GetCurrentAudioDriver() == "alsa" && devices is { Count: 1 };
    }

    /// <summary>A device that gives no more sound may take seconds to close.</summary>
    public void StopListening()
    {
        var stream = (nint)_input;
        _input = null;
        if (stream != 0)
            _closing = Task.WhenAll(_closing, Task.Run(() => SDL_DestroyAudioStream((SDL_AudioStream*)stream)));
    }

    /// <summary>A device has come, gone or changed. What plays has moved to the next one by itself, unless there was
    /// none.</summary>
    public void Follow(in SDL_AudioDeviceEvent notice)
    {
        _inputIsMissing = false;
        if (notice.type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED)
            _outputs.UnionWith(OutputNames());
        else if (notice.type == SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED)
            if (SDL_GetCurrentAudioDriver() == "pulseaudio")
                _beginAnewAt = _stage.Clock.UnscaledTime + Settled;
            else if (notice.recording)
                _stage.Events.Post(static stage => stage.TellMicrophoneLost());
            else
                _goneAt = _stage.Clock.UnscaledTime;
        if (_isOn && _output is null)
            Play(true);
        else
            Measure();
        Look(hasChanged: true);
    }

    /// <summary>To be called in every frame, for when the person chooses another output no notice comes.</summary>
    public void Watch()
    {
        if (_stage.Clock.UnscaledTime >= _beginAnewAt)
            BeginAnew();
        if (_stage.Clock.UnscaledTime >= _lookAgainAt)
            Look(hasChanged: false);
    }

    /// <summary>PulseAudio gives a loudspeaker and a microphone the same number, and SDL then takes one for the other:
    /// whoever unplugs a headset loses the microphone that is built in. Asked anew, it finds what there is.</summary>
    private void BeginAnew()
    {
        _beginAnewAt = double.PositiveInfinity;
        SDL_DestroyAudioStream(_output);
        _output = null;
        StopListening();
        _closing.Wait();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        var outputs = OutputNames();
        if (!_outputs.IsSubsetOf(outputs))
            _goneAt = _stage.Clock.UnscaledTime;
        _outputs = outputs;
        if (_isOn)
            Play(true);
        _stage.Events.Post(static stage => stage.TellMicrophoneLost());
        Look(hasChanged: true);
    }

    private static HashSet<string?> OutputNames()
    {
        using var devices = SDL_GetAudioPlaybackDevices();
        HashSet<string?> names = [];
        for (var i = 0; i < devices?.Count; i++)
            names.Add(SDL_GetAudioDeviceName(devices[i]));
        return names;
    }

    private void Look(bool hasChanged)
    {
        var now = _stage.Clock.UnscaledTime;
        _lookAgainAt = now + 1;
        if (OutputName is var name && name != _outputName)
            (_outputName, _movedAt, hasChanged) = (name, now, true);
        // One went and what plays moved, in either order: so that was the one that was heard.
        if (Math.Abs(_movedAt - _goneAt) < AtOnce)
        {
            _movedAt = _goneAt = double.NaN;
            _stage.Events.Post(static stage => stage.TellSoundOutputLost());
        }

        if (hasChanged)
            _stage.Events.Post(static stage => stage.TellSoundDevices());
    }

    public void Dispose()
    {
        _silence?.Dispose();
        SDL_DestroyAudioStream(_output);
        StopListening();
        _closing.Wait();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        _self.Free();
    }

    /// <summary>Other devices have other blocks.</summary>
    private void Measure()
    {
        SDL_AudioSpec spec;
        int frames;
        if (_output is not null && SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(_output), &spec, &frames))
            _stage.Mixer.Latency = 2.0 * frames / Math.Max(1, spec.freq);
    }

    private SDL_AudioStream* Open(
        SDL_AudioDeviceID device, int channels, delegate* unmanaged[Cdecl]<nint, SDL_AudioStream*, int, int, void> call)
    {
        SDL_AudioSpec spec = new() { format = SDL_AUDIO_F32, channels = channels, freq = Mixer.Rate };
        var stream = SDL_OpenAudioDeviceStream(device, &spec, call, GCHandle.ToIntPtr(_self));
        // Devices are tried again and again, which the log need not repeat.
        if (stream is null && SDL_GetError() is { } complaint && complaint != _complaint)
            Log.Warning("[Sound] A device does not open: " + (_complaint = complaint));
        return stream;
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
