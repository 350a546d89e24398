/*
 * Pairs a level with a star total, both 0 until set.
 */
namespace Tirro.Model;

[GenerateCursors]
public sealed record UkeLevelData(int UkeLevel, int TotalStars)
{
    public UkeLevelData() : this(0, 0) { }
}
