/*
 * Shuffles a list in place, fixing one position per step from the end.
 */
namespace Orvo.Core.Utility;

public static class ListExtensions
{
    public static void Shuffle<T>(this IList<T> list, System.Random? random = null)
    {
        random ??= System.Random.Shared;
        for (var n = list.Count; n > 1; n--)
        {
            // k may equal n - 1, which lets an element keep its place.
            var k = random.Next(n);
            (list[k], list[n - 1]) = (list[n - 1], list[k]);
        }
    }
}
