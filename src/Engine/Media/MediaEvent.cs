namespace Engine;

/// What a media player tells its listeners.
public enum MediaEvent
{
    ReadyToPlay,
    Started,
    SeekingStarted,
    SeekingFinished,
    Finished,
    Closing,
    LoadFailed,
    DecodeFailed,
}
