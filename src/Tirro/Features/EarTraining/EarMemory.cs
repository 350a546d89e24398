using Tirro.Model;

namespace Tirro.EarTraining;

internal static class EarMemory
{
    /// <summary>The learner after this answer.</summary>
    public static EarTrainingProgress With(this EarTrainingProgress learner, Flashcard<EarTrainingChallenge> card) =>
        learner with
        {
            Flashcards = learner.Flashcards.Assoc(card.ID, new()
            {
                ID = card.ID, Repetitions = card.Repetitions, Views = card.Views, Completed = card.Completed,
            }),
        };
}
