/*
 * Draws one word from each of three lists and joins them without a separator, in the order
 * adjective, colour, creature. The draws are independent and nothing remembers them, so names can
 * repeat: there are 26 × 20 × 27 = 14,040 combinations. The longest has 29 characters,
 * MagnificentTurquoiseButterfly, which a longer word would change.
 */
using Random = Orvo.Core.Utility.Random;

namespace Tamsil.MVP;

/// <summary>Generates names for new players, such as BoldTealWolf.</summary>
public static class GameNickGenerator
{
    private static readonly string[] Color =
    [
        "Blue", "Red", "Pink", "Black", "Cyan", "Teal", "Brown", "Silver", "Gold", "Green", "Lime", "Turquoise",
        "Crimson", "Purple", "White", "Beige", "Azure", "Indigo", "Burgundy", "Gray",
    ];

    private static readonly string[] Adjective =
    [
        "Ardent", "Avid", "Brave", "Bold", "Strong", "Quick", "Steadfast", "Dauntless", "Skilled", "Peerless",
        "Magnificent", "Powerful", "Confident", "Masterful", "Carefree", "Jolly", "Happy", "Merry", "Furious",
        "Frenzied", "Acute", "Balanced", "Virtuous", "Legendary", "Mythical", "Savage",
    ];

    private static readonly string[] Creature =
    [
        "Cat", "Bear", "Panther", "Lion", "Tiger", "Butterfly", "Snail", "Dog", "Puppy", "Bird", "Horse", "Donkey",
        "Lizard", "Cow", "Sheep", "Goat", "Eagle", "Bison", "Camel", "Leopard", "Wolf", "Coyote", "Shark", "Dolphin",
        "Catfish", "Octopus", "Fly",
    ];

    public static string Generate() =>
        GetRandomElement(Adjective) + GetRandomElement(Color) + GetRandomElement(Creature);

    /// <summary>
    /// The list must not be empty, since it would have no valid index. The upper bound has to be
    /// exclusive: for 20 colours the last index is 19.
    /// </summary>
    public static string GetRandomElement(IReadOnlyList<string> words) => words[Random.Range(0, words.Count)];
}
