/*
 * Lists the choices for a phone's audio session: one mode, one category, and options that are
 * separate bits and can be combined.
 */
namespace Modules.Audio;

/// <summary>The settings of audio sessions on phones. Desktops don't use them.</summary>
public enum IOSAudioSessionMode
{
    Default,
    Measurement,
    MoviePlayback,
    SpokenAudio,
    VideoChat,
    VideoRecording,
    VoiceChat,
}

public enum IOSAudioSessionCategory
{
    SoloAmbient,
    Ambient,
    MultiRoute,
    PlayAndRecord,
    Playback,
    Record,
}

[Flags]
public enum IOSAudioSessionCategoryOption
{
    MixWithOthers = 1,
    DuckOthers = 2,
    AllowBluetooth = 4,
    DefaultToSpeaker = 8,
    /// <summary>
    /// Includes the bit of MixWithOthers, so the value is 16 + 1 = 17 and a test for MixWithOthers
    /// succeeds too.
    /// </summary>
    InterruptSpokenAudioAndMixWithOthers = 16 | MixWithOthers,
    AllowBluetoothA2DP = 32,
    AllowAirPlay = 64,
}
