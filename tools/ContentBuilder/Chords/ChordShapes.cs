/*
 * Finds the frets and fingers of a chord by its type and root. The text table is parsed once, when
 * the class is first used, and Find then only picks an entry by index. Tuning.Shape subtracts the
 * tuning's distance from G C E A first, so the root can be negative and is wrapped into 0 to 11.
 * For C on strings tuned 2 higher, -2 becomes 10, whose major shape 3211 gives the notes C E G C
 * there.
 */
namespace ContentBuilder.Chords;

/// The shapes of all chords on strings tuned as G C E A. Other tunings use the same ones for other chords.
internal static class ChordShapes
{
    /// For each type the roots from C up to B: frets, then fingers.
    private static readonly Dictionary<string, string> Table = new()
    {
        [""] = """
            0003 0003  1114 1114  2220 1230  0331 0231  1402 1402  2010 2010
            3121 3121  0232 0132  5343 3121  2100 2100  3211 3211  4322 3211
            """,
        ["m"] = """
            0333 0111  1104 1204  2210 2310  3321 3421  0432 0321  1013 1024
            2120 2130  0231 0231  4342 3241  2000 2000  3111 3111  4222 3111
            """,
        ["7"] = """
            0001 0001  1112 1112  2223 1112  3334 1112  1202 1203  2313 2314
            3424 2314  0212 0213  1323 1324  0100 0100  1211 1211  2322 1211
            """,
        ["m7"] = """
            3333 1111  1102 1203  2213 2314  3324 2314  0202 0102  1313 1324
            2424 1324  0211 0211  1322 1423  0000 0000  1111 1111  2222 1111
            """,
        ["maj7"] = """
            0002 0002  1113 1113  2224 1113  3335 1113  1302 1302  2413 2413
            3524 2413  0222 0111  1333 1234  1100 1200  3210 3210  4321 4321
            """,
        ["6"] = """
            0000 0000  1111 1111  2222 1111  3333 1111  1102 1203  2213 2314
            3324 2314  0202 0102  1313 1324  2424 1324  0211 0211  1322 1423
            """,
        ["sus4"] = """
            0013 0013  1124 1124  0230 0120  1341 1341  2402 1402  3011 3011
            4122 4123  0233 0123  1344 1234  2200 1200  3311 3411  4422 3411
            """,
        ["dim7"] = """
            2323 1324  0101 0102  1212 1324  2323 1324  0101 0102  1212 1324
            2323 1324  0101 0102  1212 1324  2323 1324  0101 0102  1212 1324
            """,
        ["aug"] = """
            1003 1004  2110 3120  3221 4231  0332 0231  1003 1004  2110 3120
            3221 4231  0332 0231  1003 1004  2110 3120  3221 4231  0332 0231
            """,
    };

    /// <summary>
    /// Has to stay below Table: static fields are initialized from top to bottom, and Table would
    /// still be null.
    /// </summary>
    private static readonly Dictionary<string, ChordShape[]> Shapes =
        Table.ToDictionary(static t => t.Key, static t => Read(t.Value));

    /// <summary>
    /// The types that Find accepts. It throws for others.
    /// </summary>
    public static IEnumerable<string> Types => Table.Keys;

    /// The root is a note of any octave; C is 0.
    public static ChordShape Find(int root, string type) => Shapes[type][(root % 12 + 12) % 12];

    /// <summary>
    /// Splits at any white space, so line breaks and double spaces don't matter. The position of a
    /// pair is its root, so each type needs twelve pairs in order from C; a missing one would shift
    /// the roots after it.
    /// </summary>
    private static ChordShape[] Read(string row) =>
        [.. row.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries).Chunk(2)
            .Select(static pair => new ChordShape(pair[0], pair[1]))];
}
