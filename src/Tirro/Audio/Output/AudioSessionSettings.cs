namespace Modules.Audio;

/// <summary>What a phone asks an application about its sound. A desktop doesn't, so nothing here acts on it.</summary>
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
    InterruptSpokenAudioAndMixWithOthers = 16 | MixWithOthers,
    AllowBluetoothA2DP = 32,
    AllowAirPlay = 64,
}
