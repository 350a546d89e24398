/*
 * Maps four placeholders to the cards that replace them, through one macro expansion of the page.
 * Three hand their section on with AddSection, while the home card ignores its placeholder.
 */
using Modules.Content.Music;
using Tirro.DailyPractice;
using Tirro.Shell;

namespace Tirro.Home;

/// <summary>Replaces the placeholders for today's practice, and for what the learner can practise again.</summary>
internal static class PracticeSessionWidgetState
{
    /// <summary>
    /// The music service may be null and is passed on as it is. Only the songs macro captures it,
    /// so the other lambdas can be static.
    /// </summary>
    public static JsonNode Process(JsonNode page, IMusicContentService? music) =>
        JsonMacroExpand.PerformContentMacroExpansion(page, new Dictionary<string, JsonMacroExpand.Macro>
        {
            ["practice_sessions"] = static item =>
                HomeWidgets.AddSection(item, [PracticeSessionCardRenderer.RenderPracticeSession()]),
            ["practice_sessions_homecard"] = static _ => [PracticeSessionHomeWidgetRenderer.RenderPracticeSession()],
            ["known_lessons"] = static item => HomeWidgets.AddSection(item, LearnedSkillCards.CreateLessonCards()),
            ["songs_you_can_play"] = item => HomeWidgets.AddSection(item, LearnedSkillCards.CreateSongCards(music)),
        });
}
