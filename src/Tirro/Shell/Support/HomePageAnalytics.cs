using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

/// <summary>Reports that the learner has opened the widget to continue the lessons.</summary>
public sealed class ContinueWidgetClickedEvent : ITypedEvent
{
    /// <summary>The link that the widget leads to.</summary>
    public string Value = "";
}

/// <summary>Reports that the learner has opened the practice widget.</summary>
public sealed class PracticeWidgetClickedEvent : ITypedEvent
{
    /// <summary>The link that the widget leads to.</summary>
    public string Value = "";
}

/// <summary>Reports that the learner has opened the widget with their level.</summary>
public sealed class ProgressionWidgetSelectedEvent : ITypedEvent
{
    /// <summary>Always false. The event has a value only because all events of widgets do.</summary>
    public bool Value;
}

/// <summary>Reports which parts of the home page learners use.</summary>
public static class HomePageAnalytics
{
    public static void OnPracticeWidgetSelected(string link) =>
        Analytics.Track(new PracticeWidgetClickedEvent { Value = link });

    public static void OnContinueWidgetSelected(string link) =>
        Analytics.Track(new ContinueWidgetClickedEvent { Value = link });

    public static void OnProgressionWidgetSelected() => Analytics.Track(new ProgressionWidgetSelectedEvent());
}
