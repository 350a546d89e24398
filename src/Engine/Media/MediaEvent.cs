namespace Engine;

/// <summary>What a media player tells its listeners.</summary>
public enum MediaEvent
{
    ReadyToPlay,
    Started,
    FirstPictureShown,
    SeekingStarted,
    SeekingFinished,
    Finished,
    Closing,
    SubtitleChanged,
    LoadFailed,
    DecodeFailed,
}
