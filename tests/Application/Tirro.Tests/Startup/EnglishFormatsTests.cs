using System.Globalization;

namespace Tirro.Tests;

public sealed class EnglishFormatsTests : IDisposable
{
    private readonly CultureInfo _culture = CultureInfo.CurrentCulture;

    public void Dispose()
    {
        CultureInfo.CurrentCulture = _culture;
        CultureInfo.DefaultThreadCurrentCulture = null;
    }

    /// <summary>Swedish has another minus sign, Arabic another calendar, and Thai other years.</summary>
    [Theory]
    [InlineData("sv-SE")]
    [InlineData("ar-SA")]
    [InlineData("th-TH")]
    public void WritesNumbersAndDatesInEnglish(string language)
    {
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo(language);
        EnglishFormats.Use();
        var text = "";
        // Threads of sound devices have no culture of their own.
        Thread thread = new(() => text = $"{-1234.5:N1} {new DateTime(2026, 3, 1):MMMM d, yyyy}");
        thread.UnsafeStart();
        thread.Join();
        Assert.Equal(("-1,234.5 March 1, 2026", language), (text, CultureInfo.CurrentCulture.Name));
    }
}
