namespace Engine;

/// <summary>What a media player reports.</summary>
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
