namespace Engine;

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
