/*
 * Checks how a LearnerCourse turns answered cards into mastery, a level, locked topics and a
 * choice of cards, and how a CourseDocument is read and written. The topics are built in memory by
 * the Topic helper from three counts, so each expected number can be worked out by hand.
 * ReadFlashcardsMasteryData replaces the state of those cards with that of a stored progress, and
 * WithLevel writes the level back into one.
 */
using Tirro.EarTraining;

namespace Learning.Tests;

public sealed class LearnerCourseTests : StageTest
{
    /// <summary>
    /// Fewer than ten seen cards are still measured against ten: 3 right of 3 give 0.3. Beyond that
    /// the seen cards count, 12 / 15 = 0.8, and a topic of five cards needs only five. An empty
    /// topic gives 0.
    /// </summary>
    [Theory]
    [InlineData(20, 3, 3, 0.3)]
    [InlineData(20, 15, 12, 0.8)]
    [InlineData(5, 5, 5, 1)]
    [InlineData(4, 0, 0, 0)]
    [InlineData(0, 0, 0, 0)]
    public void TheMasteryOfATopicIsMeasuredByTenCards(int cards, int seen, int right, float mastery) =>
        Assert.Equal(mastery, Topic("A", cards, seen, right).Topic.Pool.CalculateMastery());

    /// <summary>The first topic is mastered, the second is in progress, and the third is locked.</summary>
    [Fact]
    public void ATopicUnlocksAfterTheTopicsBeforeIt()
    {
        LearnerCourse course = new([Topic("A", 20, 10, 10), Topic("B", 20, 10, 4), Topic("C", 20, 0, 0)]);
        // A is passed, and B has 4 / 10 = 0.4, half of the 0.8 that passes a topic, so the level
        // is 2 + 0.5.
        Assert.Equal(2.5f, course.Level);
        // -1 means open. Otherwise the result is the level at which the topic opens.
        Assert.Equal([-1, -1, 3], Enumerable.Range(0, 3).Select(course.LockedUntil));
        // The choice is random, so it is repeated to make a locked topic or a duplicate card
        // likely to show up.
        for (var i = 0; i < 20; i++)
        {
            var (topics, cards) = course.SelectTopicsAndFlashcards_Weighted(9, 3);
            Assert.DoesNotContain("C", topics);
            Assert.Equal(9, cards.DistinctBy(static card => card.ID).Count());
        }
    }

    /// <summary>The learner has reached level 3, but doesn't know any answer today.</summary>
    [Fact]
    public void TopicsThatWereKnownOnceStayPassed()
    {
        LearnerCourse course = new([.. "ABCD".Select(static name => Topic($"{name}", 20, 10, 10))]);
        // The progress has no cards, so the ten right answers of each topic are dropped and only
        // the level counts. Its whole part stays, and the fraction of 3.4 is lost.
        course.ReadFlashcardsMasteryData(new() { Level = 3.4f });
        Assert.Equal(3, course.Level);
        Assert.Equal([-1, -1, -1, 4], Enumerable.Range(0, 4).Select(course.LockedUntil));
        // Asks for more cards than there are, so every open topic has to appear. The names are
        // sorted because their order is random.
        Assert.Equal(["A", "B", "C"], course.SelectTopicsAndFlashcards_Weighted(1000, 4).Topics.Order());
    }

    /// <summary>Two devices were used without a network. The profile has the entries of both, but the level of the one
    /// on which the learner has reached less.</summary>
    [Fact]
    public void TheHigherLevelOfTwoDevicesStays()
    {
        LearnerCourse course = new([.. "ABCD".Select(static name => Topic($"{name}", 20, 0, 0))]);
        course.ReadFlashcardsMasteryData(new() { Level = 3.4f });
        var progress = course.WithLevel(new());
        Assert.Equal(3, progress.Level);
        // Only the level is lowered. What WithLevel wrote besides it stays, and has to be enough
        // to keep level 3.
        course.ReadFlashcardsMasteryData(progress with { Level = 1.2f });
        Assert.Equal(3, course.Level);
    }

    [Fact]
    public void ACourseWithoutTopicsGivesAnEmptySession() =>
        Assert.Empty(new LearnerCourse([]).SelectTopicsAndFlashcards_Weighted(9, 3).Cards);

    /// <summary>Reading replaces the answers by placeholders, and writing restores them.</summary>
    [Fact]
    public void ExportsACourseAsItWasRead()
    {
        const string course = """
            {"Chords":{"Challenges":{"chords:0":{"Id":"chords:0","Description":"Which?","Type":"Sequence",
            "Options":["Am","C","F","G"],"CorrectAnswer":["C","G","F","Am"],
            "Prompt":[],"VisualPrompt":["C","?","F","?"]}},
            "Explainers":[],"Color":"#2C69AF","UnlockThreshold":0.25}}
            """;
        var topic = Assert.Single(CourseDocument.LoadCourse(JsonNode.Parse(course), static _ => { }));
        // The visual prompt already shows C and F, so only the answers at its two question marks
        // are left to find.
        Assert.Equal(["G", "Am"], topic.Topic.Pool.AllCards.Single().Challenge.CorrectAnswer);
        // Both sides are written from parsed JSON, so the line breaks of the text above don't
        // matter.
        Assert.Equal(JsonNode.Parse(course).ToJson(), CourseDocument.ExportCourse([topic]).ToJson());
    }

    /// <summary>
    /// The first cards are the right ones and the first ones are also the seen ones, so right
    /// should not exceed seen.
    /// </summary>
    private static DocumentTopic Topic(string name, int cards, int seen, int right)
    {
        FlashcardPool<EarTrainingChallenge> pool = new(name);
        for (var i = 0; i < cards; i++)
        {
            pool.AddFlashcard(new(
                new($"{name}:{i}", [], [], [], [], null, EarTrainingChallengeType.Quiz, null), $"{name}:{i}", "", "",
                i < right ? 1 : 0, i < right, i < seen ? 1 : 0));
        }

        return new(new(name, pool, []), default);
    }
}
