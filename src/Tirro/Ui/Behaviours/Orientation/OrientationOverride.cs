namespace Tirro.UI;

/// <summary>The orientations that a screen can request. If several are requested, the one with the highest value is
/// used.</summary>
public enum OrientationOverride
{
    /// <summary>No orientation was applied yet.</summary>
    Unspecified = -1,

    /// <summary>No request.</summary>
    None = 0,

    /// <summary>Portrait and landscape are both possible.</summary>
    AllowAutorotateLandscape = 1,
    LockLandscape = 2,
    LockPortrait = 3,
}
