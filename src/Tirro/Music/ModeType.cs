/*
 * Tells major keys from minor ones.
 */
namespace Orvo.Music;

public enum ModeType
{
    Major,
    Minor,
}
