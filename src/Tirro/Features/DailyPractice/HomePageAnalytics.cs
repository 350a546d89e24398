using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

/// With the link that the widget leads to.
public sealed class ContinueWidgetClickedEvent : ITypedEvent
{
    public string Value = "";
}

/// With the link that the widget leads to.
public sealed class PracticeWidgetClickedEvent : ITypedEvent
{
    public string Value = "";
}

/// Whether the widget is open; it does not tell.
public sealed class ProgressionWidgetSelectedEvent : ITypedEvent
{
    public bool Value;
}

/// Tells which parts of the home page learners use.
public static class HomePageAnalytics
{
    public static void OnPracticeWidgetSelected(string link) =>
        Analytics.Track(new PracticeWidgetClickedEvent { Value = link });

    public static void OnContinueWidgetSelected(string link) =>
        Analytics.Track(new ContinueWidgetClickedEvent { Value = link });

    public static void OnProgressionWidgetSelected() => Analytics.Track(new ProgressionWidgetSelectedEvent());
}
