using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Names of the sound devices.</summary>
/// <param name="Output">The output in use.</param>
/// <param name="Outputs">All outputs.</param>
/// <param name="Inputs">All inputs, beginning with the one in use.</param>
internal sealed record DeviceNames(string Output, IReadOnlySet<string> Outputs, IReadOnlyList<string> Inputs)
{
    public static DeviceNames Empty { get; } = new("", new HashSet<string>(), []);

    public static DeviceNames Read()
    {
        using var outputs = SDL_GetAudioPlaybackDevices();
        using var inputs = SDL_GetAudioRecordingDevices();
        // The default device answers with the name of the one that it stands for.
        var output = SDL_GetAudioDeviceName(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK) ?? "";
        var input = SDL_GetAudioDeviceName(SDL_AUDIO_DEVICE_DEFAULT_RECORDING) ?? "";
        return new(output, NamesOf(outputs).ToHashSet(),
            inputs is { Count: > 0 } ? [.. NamesOf(inputs).Prepend(input).Distinct()] : []);
    }

    /// <summary>Returns the input to open at this attempt: the default one, or another with the same name. If a device
    /// was unplugged and is back, the system may list it twice, and the default one may be dead.</summary>
    public static SDL_AudioDeviceID ChooseInput(int attempt)
    {
        using var devices = SDL_GetAudioRecordingDevices();
        var name = SDL_GetAudioDeviceName(SDL_AUDIO_DEVICE_DEFAULT_RECORDING);
        List<SDL_AudioDeviceID> candidates = [SDL_AUDIO_DEVICE_DEFAULT_RECORDING];
        for (var i = 0; i < devices?.Count; i++)
        {
            if (SDL_GetAudioDeviceName(devices[i]) == name)
                candidates.Add(devices[i]);
        }

        return candidates[attempt % candidates.Count];
    }

    /// <summary>Whether there is no real input. ALSA always lists a default device, which is the only one if there is
    /// no sound card.</summary>
    public static bool HasOnlyPlaceholder()
    {
        using var devices = SDL_GetAudioRecordingDevices();
        return SDL_GetCurrentAudioDriver() == "alsa" && devices is { Count: 1 };
    }

    private static List<string> NamesOf(SDLArray<SDL_AudioDeviceID>? devices)
    {
        List<string> names = [];
        for (var i = 0; i < devices?.Count; i++)
        {
            if (SDL_GetAudioDeviceName(devices[i]) is { } name)
                names.Add(name);
        }

        return names;
    }
}
