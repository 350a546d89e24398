namespace Orvo.Core.Utility;

public enum PermissionState
{
    Denied = -1,
    NotRequested = 0,
    Granted = 1,
}
