/*
 * Turns short strings into song structures, and checks the sections, chords and events that come
 * of them. Read parses the bars, and Schedule connects a chord scheduler to the manual transport
 * and records its callbacks in _events. Tests then set the transport's position or invoke its
 * callbacks for a jump, and step the host so that the scheduler notices. Positions and durations
 * are counted in bars: the first written bar begins at 0, and the count-in at -1.
 */
using Modules.Content.Music;
using Tirro.PlayAlong;

namespace Playing.Tests;

/// <summary>Songs are written as their bars: "C@0.5" is a chord, "sea#3@0.25" a syllable of word 3, and "3/4" a time
/// signature.</summary>
public sealed class KaraokeContentTests : StageTest
{
    private readonly List<string> _events = [];
    private readonly ManualTransport _transport = new();

    /// <summary>
    /// An empty bar is put before the written ones. Its section holds the count-in, so the first
    /// written bar is section 1.
    /// </summary>
    private static SongStructureProvider Read(string bars, string metre = "4/4")
    {
        var structure = bars.Split('|').Select(static bar => new SongStructure.Bar([.. Elements(bar)]));
        return new(new([], [new([]), .. structure], 0, 1), new(metre));
    }

    private static IEnumerable<SongStructure.StructureElement> Elements(string bar)
    {
        foreach (var word in bar.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            yield return word.Split('@', '#') switch
            {
                [var text, var id, var start] => new()
                {
                    Type = SongStructure.ElementType.Lyric, Content = text, Id = int.Parse(id),
                    Start = float.Parse(start),
                },
                [var chord, var start] => new() { Content = chord, Start = float.Parse(start) },
                _ => new() { Type = SongStructure.ElementType.TimeSignature, Content = word },
            };
        }
    }

    private static string Format(IKaraokeContentChord chord) =>
        FormattableString.Invariant($"{chord.Id ?? "rest"}@{chord.Position:0.###}+{chord.Duration:0.###}");

    private KaraokeChordScheduler Schedule(string bars)
    {
        KaraokeChordScheduler scheduler = new()
        {
            OnWillEnterChord = chord => _events.Add("next " + Format(chord)),
            OnDidEnterChord = chord => _events.Add("begin " + Format(chord)),
            OnDidExitChord = chord => _events.Add("end " + Format(chord)),
        };
        // The callbacks must be set by now, because assigning the content already announces the
        // first chord.
        scheduler.Content = new KaraokeContent("1", Read(bars).Sections, _transport, 96, new("4/4"));
        return scheduler;
    }

    /// <summary>
    /// A repeated chord is joined to the one before it, but not across a bar line. A last bar with
    /// chords is followed by an added empty one, hence "||" after a single bar; if the last bar is
    /// empty already, none is added.
    /// </summary>
    [Theory]
    [InlineData("C@0 C@0.5 G@0.75", "C@0+0.75 G@0.75+0.25||")]
    [InlineData("F@0|F@0", "F@0+1|F@1+1||")]
    [InlineData("C@0.5||", "C@0.5+0.5|||")]
    [InlineData("", "|")]
    public void AChordLastsUntilTheNextOneInItsBar(string bars, string chords) => Assert.Equal(
        chords, string.Concat(Read(bars).Sections.Skip(1).Select(
            static section => string.Join(' ', section.Chords.Select(Format)) + "|")));

    /// <summary>
    /// In 6/8 two beats are counted, half a bar apart, and not six.
    /// </summary>
    [Theory]
    [InlineData("4/4", "1@-1+0.24 2@-0.75+0.24 3@-0.5+0.24 4@-0.25+0.24")]
    [InlineData("6/8", "1@-1+0.157 2@-0.5+0.157")]
    public void AddsTheCountInBeforeTheSong(string metre, string chords) =>
        Assert.Equal(chords, string.Join(' ', Read("", metre).Sections[0].Chords.Select(Format)));

    [Fact]
    public void AddsAHyphenToAnUnfinishedWord()
    {
        // Syllables with the same number form a word, even across a bar line, so "hap" and "pi"
        // get a hyphen and "ness" doesn't.
        var sections = Read("hap#1@0.5 3/4|pi#1@0 ness#1@0.5 day#2@0.75").Sections;
        var lyrics = sections.SelectMany(static section => section.Lyrics).Select(static lyric => lyric.Text);
        Assert.Equal(["hap -", "pi -", "ness", "day"], lyrics);
        // The time signature is stored in the bar where it is written, and isn't repeated in the
        // next.
        Assert.Equal((3, null), (sections[1].TimeSignature?.Beats, sections[2].TimeSignature));
    }

    /// <summary>
    /// A chord rings on into the next bar if a chord follows there: C lasts 0.5 + 0.25 bars until
    /// D. An empty bar becomes a rest instead, and so does the gap after it.
    /// </summary>
    [Theory]
    [InlineData("C@0 G@0.5||F@0.25", "C@0+0.5 G@0.5+0.5 rest@1+1 rest@2+0.25 F@2.25+0.75 rest@3+1")]
    [InlineData("C@0.5|D@0.25", "rest@0+0.5 C@0.5+0.75 D@1.25+0.75 rest@2+1")]
    public void ChordsAndRestsFollowEachOtherWithoutAGap(string bars, string chain)
    {
        Schedule(bars);
        _events.Clear();
        _transport.Begin();
        // Eighths of a bar meet the start of each chord exactly, and are exact as floats.
        for (_transport.Position = 0; _transport.Position < 4; _transport.Position += 0.125f)
            Host.Step();
        var begun = _events.Where(static e => e.StartsWith("begin")).Select(static e => e["begin ".Length..]);
        Assert.Equal(chain, string.Join(' ', begun));
    }

    [Fact]
    public void RaisesChordEventsInOrderAndAfterAJump()
    {
        Schedule("C@0|G@0|F@0");
        Assert.Equal(["next C@0+1"], _events);
        _events.Clear();
        _transport.Begin();
        Host.Step();
        Assert.Equal(["begin C@0+1", "next G@1+1"], _events);
        _events.Clear();
        _transport.OnBeginPosition?.Invoke(0);
        // In the middle of a jump this update moves on by one chord, to G, although 2.5 already
        // lies in F.
        _transport.OnUpdatePosition?.Invoke(2.5f);
        Assert.Equal(["end C@0+1", "begin G@1+1", "next F@2+1"], _events);
        _events.Clear();
        _transport.Position = 2.5f;
        Host.Step();
        // Until the jump ends, a step of the host raises nothing, even at the new position.
        Assert.Empty(_events);
        _transport.OnEndPosition?.Invoke(2.5f);
        Host.Step();
        Assert.Equal(["end G@1+1", "begin F@2+1", "next rest@3+1"], _events);
    }

    /// <summary>After a seek, the player may be slightly before the requested position.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(1.999f)]
    public void AJumpToAChordSkipsTheOneBeforeIt(float position)
    {
        Schedule("C@0|G@0|F@0");
        _transport.Begin();
        Host.Step();
        _transport.OnBeginPosition?.Invoke(0);
        _transport.OnUpdatePosition?.Invoke(position);
        // Drops what was raised during the jump, so that the last check sees just the chords begun
        // after it.
        _events.Clear();
        _transport.Position = position;
        _transport.OnEndPosition?.Invoke(position);
        Host.Step();
        // Crosses the start of F in the case of 1.999, where F must not begin a second time.
        _transport.Position = 2.01f;
        Host.Step();
        Assert.Equal(["begin F@2+1"], _events.Where(static e => e.StartsWith("begin")));
    }

    /// <summary>
    /// C is in bar 0 and G7 in bar 4. C is already current during the count-in and stays so through
    /// the empty bars. At 4.1 no chord follows G7, which leaves the blank at the end.
    /// </summary>
    [Theory]
    [InlineData(-0.4f, "C G7")]
    [InlineData(0.2f, "C G7")]
    [InlineData(2.1f, "C G7")]
    [InlineData(4.1f, "G7 ")]
    public void ShowsTheCurrentAndTheNextChord(float position, string chords)
    {
        TirroKaraokeScrollingPlayback rows = new() { Container = new("Rows"), BarPositionConfigs = [] };
        var shown = "";
        rows.ChordsChanged += (now, next) => shown = $"{now?.Id} {next?.Id}";
        // Position and handler come first, because the chords are reported while the content is
        // being assigned.
        _transport.Position = position;
        rows.Content = new KaraokeContent("1", Read("C@0||||G7@0").Sections, _transport, 96, new(4, 4, 0));
        Assert.Equal(chords, shown);
    }
}
