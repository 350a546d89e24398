namespace Engine;

/// What a media player tells its listeners.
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
