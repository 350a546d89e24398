/*
 * Looks the phase up in a configured list and passes the matching text, or the fallback, to the
 * inherited Format.
 */
namespace Tirro.Accounts;

/// <summary>Puts the running operation into words.</summary>
public sealed class AuthenticationPhaseFormatter : StringFormatter
{
    /// <summary>
    /// Searched in order, so the earlier of two entries for one phase wins.
    /// </summary>
    public IReadOnlyList<(AuthenticationPhase Phase, string Text)> Options { get; init; } = [];

    public string Fallback { get; init; } = "";

    public void SetValue(AuthenticationPhase phase) => Format(GetText(phase));

    private string GetText(AuthenticationPhase phase)
    {
        foreach (var option in Options)
        {
            if (option.Phase == phase)
                return option.Text;
        }

        return Fallback;
    }
}
