/*
 * Maps each band name to a ready Musician: an instrument, a way of playing it, its level, its side
 * and often the figures it repeats. Round looks up the names in a bar's band here and hands the
 * same name to Join, where it decides in which bars the player takes part. Building the table
 * makes no sound; the manners and drum figures run only when Join asks for them. Static fields are
 * set from top to bottom, so the shared figures and strings have to stand above the table, or it
 * would be built with nulls.
 */
using ContentBuilder.Strings;

namespace ContentBuilder.Playing;

/// <summary>Everybody whom a song can name in its band.</summary>
internal static class Musicians
{
    /// <summary>
    /// The same digit means different things in these two. Held goes to Manner.Chords, where 1, 2
    /// and 3 are the three lowest chord notes from the player's lowest pitch: from 55, a C major
    /// chord gives 55, 60 and 64. Roots goes to Manner.Bass, where 5 is a fifth above the root or,
    /// for a high root, a fourth below it: with 31 as the lowest, root 36 is followed by 43, but
    /// root 42 by 37. A lone 5 falls back to the root where another chord begins on that beat.
    /// </summary>
    private static readonly Figure Held = new("=123", "=123", "=123"), Roots = new("1 . 5 .", "1 . .", "1 . . 5 . .");

    /// <summary>
    /// These hold only the colour of a string. Plucking.Sound puts in the pitch, strength and seed
    /// for each note, so the 0 given here is not heard, and it cuts Seconds to 3.5 at most, so a
    /// longer value changes nothing. The entries below adjust a string using a with-expression,
    /// which copies it, yet what they leave out still comes from here: the plump bass has its own
    /// Brightness and Damping, but takes Position and Seconds from Thick. A change here can
    /// therefore reach several players.
    /// </summary>
    private static readonly Pluck Nylon = new(0) { Brightness = 2100, Damping = 0.8, Position = 0.2, Seconds = 3 },
        Steel = new(0) { Brightness = 4200, Damping = 0.45, Position = 0.16, Seconds = 3.5 },
        Hammer = new(0) { Brightness = 2000, Damping = 0.5, Position = 0.12, Seconds = 3.5, Scrape = 0.02 },
        Thick = new(0) { Brightness = 850, Damping = 0.6, Position = 0.2, Seconds = 3 };

    /// <summary>
    /// A key is more than a label: songs must spell it alike, and its letters seed the player's
    /// lateness, so renaming one also shifts its timing. A key written twice does not fail; the
    /// later entry wins. In Plays the first pitch only raises low notes of the tune, while the
    /// manner has its own, as with the horn's 55 and 53. Drum letters belong to their own kit: s is
    /// a snare in one and a shaker in another, and "bh" in the soft drums strikes box and shaker
    /// together.
    /// </summary>
    public static IReadOnlyDictionary<string, Musician> All { get; } = new Dictionary<string, Musician>
    {
        ["bass"] = Musician.Bass(-3, new Plucking(Body.Bass, Thick), Roots),
        ["plump bass"] = Musician.Bass(-2, new Plucking(Body.Bass, Thick with { Brightness = 620, Damping = 1.4 }),
            new("1 - 5 -", "1 - -", "1 . - 5 . -")),
        ["upright bass"] = Musician.Bass(-2,
            new Plucking(Body.Bass, Thick with { Brightness = 700, Damping = 1.5, Scrape = 0.2 }),
            new("1 3 5 3", "1 . 5", "1 . . 5 . .")),

        ["piano"] = Musician.Chords(-4, 0.5, 57, new Plucking(Body.Board, Hammer),
            new("13 . 24 . 13 . 24 .", "1 . 23 . 23 .", "1 2 3 4 3 2")),
        ["soft piano"] = Musician.Chords(-5, 0.5, 60, new Plucking(Body.Board, Hammer with { Brightness = 1300 }),
            new("1 2 3 2 4 2 3 2", "1 2 3 4 3 2", "1 2 3 4 3 2")),
        ["nylon guitar"] = Musician.Chords(-4, 0.6, 50, new Plucking(Body.Guitar, Nylon),
            new("1 3 2 4 3 2 4 3", "1 3 2 4 3 2", "1 2 3 4 3 2")),
        ["dancing guitar"] = Musician.Chords(-4, 0.6, 50, new Plucking(Body.Guitar, Nylon),
            new("1 . 234 1 . 234 . 234", "1 . 234 . 234 .", "1 . 23 . 4 .")),
        ["clean guitar"] = Musician.Chords(-4, 0.7, 52, new Plucking(Body.Guitar, Steel),
            new("1 3 4 3 2 3 4 3", "1 3 4 3 2 3", "1 2 3 4 3 2")),
        ["rough guitar"] = new(-5, 0.7, static (sheet, name) =>
            new Plucking(Body.Guitar, Steel with { Damping = 1.5 }) { Drive = 5 }.Sound(
                Manner.Bass(sheet, name, new("15' . 15 15 15' . 15 15", "15' 15 15", "15' . 15 15 . 15"), 40),
                sheet.Seconds)),
        ["banjo"] = Musician.Chords(-6, 0.7, 55,
            new Plucking(Body.Ukulele, Steel with { Damping = 4, Brightness = 5200, Position = 0.1, Seconds = 1.5 }),
            new("1 3 2 4 1 3 2 4 1 3 2 4 1 3 2 4", "1 3 2 4 3 2", "1 3 2 4 3 2")),

        ["organ"] = Musician.Chords(-7, -0.25, 55, Tones.Organ, Held),
        ["accordion"] = Musician.Chords(-7, 0.6, 57, Tones.Accordion,
            new("1 . 234 - 1 . 234 -", "1 234 234", "1 . 234 1 . 234")),
        ["low choir"] = Musician.Chords(-7, -0.35, 48, Tones.Choir, Held),
        ["humming choir"] = Musician.Chords(-6, -0.35, 55, Tones.Choir, Held),
        ["answering choir"] = Musician.Plays(-3, -0.4, 55, Tones.Choir,
            static (sheet, name) => Manner.Calls(sheet, name, 55, [0])),
        ["horn"] = Musician.Plays(-5, -0.8, 55, Tones.Honk,
            static (sheet, name) => Manner.Calls(sheet, name, 53, [0, 0.5])),

        // Has nothing to say beside the tune.
        ["chimes"] = Musician.Plays(0, 0.5, 0, Tones.Chimes, static (_, _) => []),
        ["fiddle"] = Musician.Answers(-6, -0.7, 64, Tones.Fiddle),
        ["cello"] = Musician.Answers(-5, -0.5, 43, Tones.Cello),
        ["flute"] = Musician.Answers(-6, -0.7, 67, Tones.Flute),
        ["distant flute"] = Musician.Answers(-9, -0.8, 67, Tones.Flute) with { Room = 0.6 },
        ["trumpet"] = Musician.Answers(-7, -0.6, 65, Tones.Trumpet),
        ["harmonica"] = Musician.Answers(-6, -0.7, 62, Tones.Harmonica),
        ["slide guitar"] = Musician.Answers(-5, -0.6, 60, Tones.Slide),
        ["steel guitar"] = Musician.Answers(-6, 0.7, 62, Tones.Steel),
        ["second voice"] = Musician.Plays(-5, 0.4, 55, Tones.Clarinet,
            static (sheet, name) => Manner.Below(sheet, name)),
        ["two bars later"] = Musician.Plays(-3, -0.75, 55, Tones.Clarinet,
            static (sheet, name) => Manner.Later(sheet, name, 2)),
        ["four bars later"] = Musician.Plays(-3, 0.75, 55, Tones.Flute,
            static (sheet, name) => Manner.Later(sheet, name, 4)),

        ["brushes"] = Musician.Drums(-11, -0.25, new("s . t . s s t .", "s . t . t .", "s . t t . t"),
            ('s', "swish", 1), ('t', "tap", 0.8)),
        ["soft drums"] = Musician.Drums(-8, -0.1, new("bh h th h bh bh th h", "bh h th h th h", "bh h h th h h"),
            ('b', "box", 1), ('t', "tap", 0.55), ('h', "shaker", 0.25)),
        ["drums"] = Musician.Drums(-5, -0.1, new("kh h sh h kh kh sh h", "kh h sh h sh h", "kh h h sh h h"),
            ('k', "kick", 1), ('s', "snare", 0.65), ('h', "hat", 0.3)),
        ["marching drums"] = Musician.Drums(-7, -0.1, new("k s ks ss", "k s s", "k s s k s s"),
            ('k', "kick", 0.9), ('s', "snare", 0.45)),
        ["box"] = Musician.Drums(-8, -0.1, new("bs s ts s bs s ts s", "bs s ts s ts s", "bs s s ts s s"),
            ('b', "box", 1), ('t', "tap", 0.5), ('s', "shaker", 0.3)),
        ["shaker"] = Musician.Drums(-15, 0.8, new("s s' s s' s s' s s'", "s s' s s' s s'", "s s s' s s s'"),
            ('s', "shaker", 1)),
        ["congas"] = Musician.Drums(-8, -0.75, new("l . s . . . c c", "l . s . c c", "l . s l c c"),
            ('l', "conga low", 0.8), ('s', "slap", 0.7), ('c', "conga", 1)),
        ["hand drum"] = Musician.Drums(-8, -0.75, new("l . . s . s l .", "l . s . s .", "l . s l . s"),
            ('l', "frame", 1), ('s', "slap", 0.5)),
        ["frame drum"] = Musician.Drums(-9, -0.5, new("f . . f . . s .", "f . . . s .", "f . s f . ."),
            ('f', "frame", 1), ('s', "rim", 0.4)),
        ["claps"] = Musician.Drums(-10, 0.5, new(". c . c", ". c c", ". . . c . ."), ('c', "clap", 1)),
        ["stamps"] = Musician.Drums(-8, 0, new("s . s .", "s . .", "s . . s . ."), ('s', "stamp", 1)),
        ["claves"] = Musician.Drums(-14, 0.8, new("c . . c . . c .", "c . c", "c . . c . ."), ('c', "claves", 1)),
        ["washboard"] = Musician.Drums(-12, -0.7,
            new("s . s s s' . s s s . s s s' . s s", "s . s' . s' .", "s . s s' . s"),
            ('s', "scrape", 1)),
        ["spoons"] = Musician.Drums(-13, 0.7, new("s . s s s . s s", "s . s s s s", "s . s s . s"), ('s', "spoons", 1)),
        ["cup"] = Musician.Drums(-15, 0.75, new(". c . c'", ". . c", ". . . c . ."), ('c', "cup", 1)),
        ["bell"] = Musician.Drums(-14, 0.75, new("b . . .", "b . .", "b . . . . ."), ('b', "bell", 1)),
        ["pan lid"] = Musician.Drums(-12, 0.7, new("b l b l", "b l l", "b . l b . l"), ('l', "lid", 0.8),
            ('b', "box", 0.8)),
        ["cymbal"] = Musician.Drums(-14, 0.5, new("c . . .", "c . .", "c . . . . ."), ('c', "cymbal", 1)),
        ["waves"] = Musician.Drums(-13, 0.5, new("w . w .", "w . .", "w . . w . ."), ('w', "wave", 1)),
        ["drops"] = Musician.Drums(-14, 0.7, new("d . . d . d . .", "d . . d d .", "d . d . d ."), ('d', "drop", 1)),
    };
}
