/*
 * Checks that formatters put values into a template by the rules of the current culture. German
 * gives a decimal comma and day before month, so output in an invariant or English format would
 * fail.
 */
namespace Spare.Tests;

public sealed class DateTimeFormatterTests : StageTest
{
    [Fact]
    public void FormatsTextsByCulture()
    {
        Host.UseCulture("de-DE");
        StringFormatter score = new() { FormatString = "Score: {0}" };
        DateTimeFormatter date =
            new() { DateFormat = DateTimeFormatter.DefaultFormats.ShortDate, FormatString = "am {0}" };
        Show(new SceneObject("Score") { score }, new SceneObject("Date") { date });
        score.Format(7.5f);
        Assert.Equal("Score: 7,5", score.Value);
        // A null value clears the result altogether instead of leaving the bare "Score: ".
        score.Format((object?)null);
        Assert.Null(score.Value);
        date.Format((object)new DateTime(2024, 3, 5));
        Assert.Equal("am 05.03.2024", date.Value);
    }
}
