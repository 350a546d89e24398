namespace Tirro.Shell;

/// <summary>The orientations that a screen can request. Of several, the highest wins.</summary>
public enum OrientationOverride
{
    Unspecified = -1,
    None = 0,
    AllowAutorotateLandscape = 1,
    LockLandscape = 2,
    LockPortrait = 3,
}
