using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>What the machine's sound devices are called.</summary>
/// <param name="Output">The one that plays.</param>
/// <param name="Outputs">All that could play.</param>
/// <param name="Inputs">All that could listen, first the one that does.</param>
internal sealed record DeviceNames(string Output, IReadOnlySet<string> Outputs, IReadOnlyList<string> Inputs)
{
    public static DeviceNames None { get; } = new("", new HashSet<string>(), []);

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

    /// <summary>A device that was pulled out and is back can be there twice, and the default one is the dead one.
    /// Another microphone than the person's own is never taken.</summary>
    public static SDL_AudioDeviceID Input(int attempt)
    {
        using var devices = SDL_GetAudioRecordingDevices();
        var name = SDL_GetAudioDeviceName(SDL_AUDIO_DEVICE_DEFAULT_RECORDING);
        List<SDL_AudioDeviceID> alike = [SDL_AUDIO_DEVICE_DEFAULT_RECORDING];
        for (var i = 0; i < devices?.Count; i++)
        {
            if (SDL_GetAudioDeviceName(devices[i]) == name)
                alike.Add(devices[i]);
        }

        return alike[attempt % alike.Count];
    }

    /// <summary>ALSA has a default device also where there is no card, and only then nothing besides.</summary>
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
