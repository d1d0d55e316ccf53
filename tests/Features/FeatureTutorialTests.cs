/*
 * Checks how the tutorial of a feature waits, runs, is skipped and is kept from running again,
 * with PebblesTestFeature as the feature. Each test writes the feature's content into a copy of
 * the content folder before it starts the game, then starts the feature's handler and only then
 * asks for the tutorial. The request alone opens no step: the tutorial waits for the home screen
 * or for a won item, and the tests check or use that wait. AutoPlayer then follows the steps and
 * keeps their numbers, while the feature counts how often its tutorial was finished.
 */
using Tests.TutorialTests;

namespace Tests.FeaturesTests;

public sealed class FeatureTutorialTests
{
    /// <summary>
    /// The steps are cast to int because the game reports the active and the seen steps as plain
    /// numbers.
    /// </summary>
    private const int TutorialIdOfTestFeature = (int)TutorialStepId.HatTrick,
        TutorialIdOfOtherFeature = (int)TutorialStepId.GuessWho,
        HomeIconStep = (int)TutorialStepId.FeatureIcon,
        FeaturePurposeStep = (int)TutorialStepId.FeaturePurpose,
        PlayButtonStep = (int)TutorialStepId.FeaturePlayButton,
        RewardStep = (int)TutorialStepId.FeatureReward,
        ItemStep = (int)TutorialStepId.FeatureItem,
        ItemInfoStep = (int)TutorialStepId.FeatureItemInfo;

    [Fact]
    public void AFeatureTutorialWaitsForTheHomeScreenAndIsShownOnlyOnce()
    {
        using var content = new ContentFolderCopy();
        PebblesTestFeature.WriteContent(content);
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9, TutorialIdOfTestFeature);
        // The inner braces add HomeLeft to the feature's existing collection of icon positions;
        // they do not assign a new one.
        var pebbles = new PebblesTestFeature { IconPositions = { FeatureIconPosition.HomeLeft } };
        game.GameRoot.FeatureManager.StartHandler(pebbles);
        Dictionary<int, string> textsByStep = [];
        // Texts are taken the moment a step opens, as the text box changes with the next step. A
        // step without a text box config is stored as an empty text, so every opened step has an
        // entry.
        game.AutoPlayer.StepOpened += step =>
            textsByStep[step] = game.Overlay.TextBox.Config == null ? "" : game.Overlay.TextBox.HeroineText.Text;

        // The player is on the board, so the tutorial waits.
        Tutorials.StartFeatureTutorial(pebbles);
        game.RunFor(3);
        // This second request arrives while the first still waits. The count of one finished
        // tutorial further down shows that the two do not add up to two runs.
        Tutorials.StartFeatureTutorial(pebbles);
        const int NoStep = 0;
        Assert.Equal(NoStep, game.ActiveStepNumber);

        game.Tap("HomeButton");
        game.RunUntil(() => game.ActiveStepNumber != NoStep);
        game.AutoPlayer.FollowTutorial();
        Assert.Equal([HomeIconStep, FeaturePurposeStep, PlayButtonStep], game.AutoPlayer.SeenStepNumbers);
        Assert.Equal("Pebbles! Round ones, mostly.", textsByStep[FeaturePurposeStep]);
        Assert.Equal(1, pebbles.FinishedTutorialCount);
        Assert.True(game.Player.IsTutorialStepCompleted(TutorialIdOfTestFeature));
        Assert.Empty(game.SkippedStepMessages);

        // The step is now completed, so another request must leave the sequence inactive, even
        // though the player is at home and nothing else holds it back.
        Tutorials.StartFeatureTutorial(pebbles);
        Assert.False(TutorialController.Instance.FeatureTutorialSequence.IsActive);
    }

    [Fact]
    public void SkippingAFeatureTutorialReportsTheEndOfItsOpenStepAndOfTheTutorial()
    {
        using var content = new ContentFolderCopy();
        PebblesTestFeature.WriteContent(content);
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9, TutorialIdOfTestFeature);
        var pebbles = new PebblesTestFeature { IconPositions = { FeatureIconPosition.HomeLeft } };
        game.GameRoot.FeatureManager.StartHandler(pebbles);
        Tutorials.StartFeatureTutorial(pebbles);
        game.RunFor(3);
        // The recorder is made after the request and the wait, so it holds only what is reported
        // from the tap on the home button onwards.
        var reports = new RecordedBusEvents<AnalyticsEvents.TutorialStartedOrFinished>();
        game.Tap("HomeButton");
        game.RunUntil(() => game.ActiveStepNumber == HomeIconStep);
        TutorialController.Instance.Runner.SkipFeatureTutorial();
        // The order matters: the open step must be reported as ended before the tutorial itself. A
        // report counts as "ended" when IsTutorialActive is false.
        Assert.Equal(
            [$"tutorial_{HomeIconStep} started", $"tutorial_{HomeIconStep} ended", $"tutorial_{TutorialIdOfTestFeature} ended"],
            reports.Select(report => $"{report.Reason} {(report.IsTutorialActive ? "started" : "ended")}")
        );
    }

    [Fact]
    public void TheTutorialOfAFeaturesItemStartsWhenTheItemIsWonEvenIfAnotherTutorialIsWaiting()
    {
        using var content = new ContentFolderCopy();
        PebblesTestFeature.WriteContent(content);
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9, TutorialIdOfTestFeature, TutorialIdOfOtherFeature);
        // Here the assignment replaces the list of steps, so this tutorial begins with the reward
        // step instead of the home icon.
        var pebbles = new PebblesTestFeature { TutorialStepNumbers = [RewardStep, ItemStep, ItemInfoStep] };
        // The other tutorial waits until the player comes home, and must not block this one.
        var otherFeature = new PebblesTestFeature { ID = FeatureIDs.GuessWho, TutorialId = TutorialStepId.GuessWho };
        game.GameRoot.FeatureManager.StartHandler(otherFeature);
        game.GameRoot.FeatureManager.StartHandler(pebbles);
        // The other tutorial is requested first and gets a second to take its place, so that it is
        // already waiting when the tutorial under test arrives.
        Tutorials.StartFeatureTutorial(otherFeature);
        game.RunFor(1);
        Tutorials.StartFeatureTutorial(pebbles);
        game.RunFor(1);
        // The first step waits for a won item of the feature.
        const int NoStep = 0;
        Assert.Equal(NoStep, game.ActiveStepNumber);

        // Winning an item of the feature's set is what the first step waits for. The player has
        // not gone home, so the other tutorial must still be unfinished at the end.
        game.AddWonItem(PebblesTestFeature.ItemSetId);
        game.AutoPlayer.FollowTutorial();
        Assert.Equal([RewardStep, ItemStep, ItemInfoStep], game.AutoPlayer.SeenStepNumbers);
        Assert.Equal(1, pebbles.FinishedTutorialCount);
        Assert.Equal(0, otherFeature.FinishedTutorialCount);
        Assert.Empty(game.SkippedStepMessages);
    }
}
