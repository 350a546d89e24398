using Tirro.Model;

namespace Tirro.EarTraining;

/// <summary>Adds answers to the learner's progress in ear training.</summary>
internal static class EarTrainingProgressExtension
{
    /// <summary>Returns the progress with this answer.</summary>
    public static EarTrainingProgress WithAnswer(
        this EarTrainingProgress learner, Flashcard<EarTrainingChallenge> card) =>
        learner with
        {
            Flashcards = learner.Flashcards.Assoc(card.ID, new()
            {
                ID = card.ID, Repetitions = card.Repetitions, Views = card.Views, Completed = card.Completed,
            }),
        };
}
