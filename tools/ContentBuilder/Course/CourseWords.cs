/*
 * Holds the words and the example music of the course's pages as plain data. Texts fills one
 * CourseTexts record, which CourseWriter hands to CourseV3; there each entry with a title becomes
 * a page, and the bare strings go to RecallExplainer, which makes the pages about single chords.
 * Tune and Chords describe the buttons below a text. They only store notes and degrees: the sound
 * is composed later, when GetExplainer calls GetBubble with an arranger, so a melody that can't be
 * read as numbers is noticed only then.
 */
namespace ContentBuilder.Course;

/// <summary>The texts of the ear training's explanations. A page takes half a minute to read, and has something to
/// tap.</summary>
internal static class CourseWords
{
    /// <summary>
    /// Built once, when the class is first used. Titles of topics must differ, because CourseV3
    /// stores the topics under them. In the texts, double stars mean bold, single stars mean
    /// italic, and a hyphen at the start of a line makes a list item; other line breaks stay as
    /// they are. Up to three buttons share a row. With four, as in "All four chords", the row
    /// length becomes (4 + 1) / 2 = 2, so they stand in two rows of two. A page without buttons
    /// gets no row.
    /// </summary>
    public static CourseTexts Texts { get; } = new()
    {
        Onboarding =
        [
            new("Your ear knows more than you think",
                "You hum songs you never learned. Now let's find out how you do it.",
                Tune("A tune you could hum", "0 2 4 0 0 2 4 0")),
            new("Listen, then choose",
                "A question sounds, and you tap what you heard. Hear it as often as you like. Nobody counts."),
            new("Four minutes, nine questions",
                "What was hard comes back sooner. What you know makes room for something new."),
        ],

        UpOrDown = new(
            "Higher or lower",
            "Some notes sit high, like a bird on a wire. Some sit low, like a cat below it.\n\n"
            + "Hum along if you like: you'll feel which way your voice goes.",
            Tune("Up", "0 2 4 4"), Tune("Down", "4 2 0 0")),

        MelodyAndChords = new(
            "Melody and chords",
            "Now the ukulele plays along. The chord stays where it is, and only the melody walks.\n\n"
            + "Follow the melody. The chord can look after itself.",
            Tune("Up", "0 2 4 4", 1, 1),
            Tune("Down", "4 2 0 0", 1, 1)),

        ChordChanges = new(
            "Home and away",
            "One chord sounds like home. Musicians call it **I**, say \"one\". Another one sounds like a question, and "
            + "wants to go back. That's **V**, say \"five\".\n\n"
            + "Here the melody helps you:\n- with *V* it goes up\n- with *I* it comes down",
            Tune("I", "4 2 0 0", 1, 1),
            Tune("V", "2 4 5 5", 5, 5)),

        UpsideDown = new(
            "Upside down",
            "The melody has changed its mind. Now it goes up when the music comes home, and down when it leaves. When "
            + "you name every chord, it still goes the old way.\n\n"
            + "So listen below it: does the last chord sound like an answer, or like a question?",
            Tune("Home, going up", "0 2 4 4", 1, 1),
            Tune("Away, going down", "5 4 2 2", 5, 5)),

        MixedUp = new(
            "Mixed up",
            "The melody goes where it likes, and tells you nothing. Let it pass.\n\n"
            + "Wait for the last chord. Could the song stop there? Then it's **I**. Does it hang in the air? Then it's "
            + "**V**.",
            Chords("It could stop", 4, 5, 1), Chords("It hangs", 1, 4, 5)),

        ChordalCues = new(
            "Tension and rest",
            "No melody this time, only chords. Breathe in while they pull, and out when they settle.\n\n"
            + "If you can breathe out at the end, the music is home.",
            Chords("Rest", 2, 5, 1), Chords("Tension", 1, 2, 5)),

        BuildUpChord = new(
            "The chord between",
            "On the way from **I** to **V** there's often a stop:\n"
            + "- *I*: we wait at home a little longer\n- *ii*: a soft step, a bit sad\n"
            + "- *IV*: a wide step, like opening a window",
            Chords("I, I, V", 1, 1, 5), Chords("I, ii, V", 1, 2, 5),
            Chords("I, IV, V", 1, 4, 5)),

        NewEnding = new(
            "Another way home",
            "After **V** you expect **I**. Sometimes the music takes the next door instead: **vi**, say \"six\".\n\n"
            + "It's close to home, but somebody has drawn the curtains.",
            Chords("V, I", 4, 5, 1), Chords("V, vi", 4, 5, 6)),

        BuildUpAndWrap = new(
            "There and back",
            "Four chords, and you know two of them. Find the stop on the way to **V**, and then where the music "
            + "ends.\n\n"
            + "One thing at a time: hear it once for the second chord, and once more for the last.",
            Chords("I, IV, V, I", 1, 4, 5, 1), Chords("I, ii, V, vi", 1, 2, 5, 6)),

        RecallAllChords = new(
            "All four chords",
            "**ii**, **IV**, **V** and **vi** take turns now. Say the key to yourself, count up its letters, and the "
            + "chord has a name.\n\n"
            + "In C: D is two, F is four, G is five, A is six. In F the fourth is Bb, in Bb it's Eb.",
            Chords("ii", 1, 2, 1), Chords("IV", 1, 4, 1),
            Chords("V", 1, 5, 1), Chords("vi", 1, 6, 1)),

        ChordMaster = new(
            "Chord by chord",
            "This is how people learn songs from a record: the first chord is known, the others are guessed, sung and "
            + "tried.\n\nBegin with the last one. Home or not? Then fill the middle.",
            Chords("A short one", 2, 5, 1), Chords("A longer one", 1, 6, 4, 5, 1)),

        Recall5RandomCopy =
            "Count up from home: one, two, three, four, five. From C that's C, D, E, F, G. So in a song in C, G is the "
            + "chord that wants to go back.",
        Recall5Copy =
            "Count to five from home: there's V. It's the chord right before the last one in most songs you know.",
        Recall4Copy =
            "Count to four from home: there's IV. It opens the window: many refrains begin with it.",
        Recall2Copy =
            "ii lives next door to home. It's minor, so its number is written small. It likes to go on to V.",
        Recall6Copy =
            "Count to six from home: there's vi. It's minor and shares two notes with home, like a quiet sister.",
    };

    /// <summary>Creates a button that plays a melody, given as half tones above the key's first note, and maybe chords,
    /// which last twice as long as its notes.</summary>
    private static ChordBubble Tune(string text, string melody, params int[] degrees) =>
        new(text) { Melody = melody, ChordDegree = degrees };

    /// <summary>
    /// Creates a button that plays chords alone. The degrees count the steps of the scale from one,
    /// in the order in which they sound: 2, 5, 1 is ii, V, I, which in C means D minor, G and C.
    /// Root keeps its default of 60, and GetBubble takes 60 % 12 = 0 as the key, so the examples of
    /// all pages are in C and can be compared by ear. To let a single chord such as ii be heard
    /// against home, put a 1 on both sides of it, as in 1, 2, 1.
    /// </summary>
    private static ChordBubble Chords(string text, params int[] degrees) => new(text) { ChordDegree = degrees };
}
