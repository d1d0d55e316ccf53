using System.Globalization;

namespace RibbonRoom;

/// <summary>Gives the player what a tester needs, and moves her on.</summary>
public static partial class PlayerCheats
{
    /// <summary>Marks what came from a cheat in reports and histories.</summary>
    internal const string CheatReason = "DP";

    private static BoardEntity Player => CurrentGame.Player ?? throw new CheatRefusedException("There is no player yet");
    private static UserEntity User => Player.User;

    [Cheat("Changes a number or switch of the player's record, such as Gem", NeedsRestart = true)]
    public static void SetPlayer(string field, string value)
    {
        var member = typeof(UserEntity).GetField(field) ?? throw new CheatRefusedException($"The player has no '{field}'");
        try
        {
            member.SetValue(User, Convert.ChangeType(value, member.FieldType, CultureInfo.InvariantCulture));
        }
        catch (Exception failure) when (failure is FormatException or InvalidCastException or OverflowException)
        {
            throw new CheatRefusedException($"{field} cannot be '{value}'");
        }
        User.SaveBoard();
    }

    [Cheat("Makes a player of that level who holds so many of every booster and has had their lessons", NeedsRestart = true)]
    public static void Equip(int level, int boosters)
    {
        User.Level = level;
        RetireOverdueChains();
        User.UnlockBoostersOfLevel(level);
        User.Boosters.ForEach(booster => booster.BoosterCount = boosters);
        foreach (
            var step in CurrentGame.MainBoardData.BoosterItemList.SelectMany(booster =>
                new[] { booster.ButtonTutorialStep, booster.TargetTutorialStep }
            )
        )
            Player.CompleteTutorialStep(step);
        User.SaveBoard();
    }

    [Cheat("A player who was put on a level has not lived through the popups that introduce the multiplier and the discovery box")]
    public static void SkipIntroductions()
    {
        var multiplier = CurrentGame.Features!.EnergyMultiplierHandler;
        List<int> offered = [.. multiplier.Config?.MultiplierOptions.Select(option => option.Multiplier) ?? []];
        (multiplier.Entity!.LevelUnlockPopupShownMultipliers, multiplier.Entity.EnergyUnlockPopupShownMultipliers) = (
            [.. offered],
            offered
        );
        User.NewItemBoxEntity.FirstShow |= User.Level > DiscoveryStage.Config.StartLevel;
    }

    [Cheat("Marks lessons as learnt, or as still to come, such as 1,2,125")]
    public static void SetLessons(string steps, bool taught = true) =>
        SetTutorialsCompleted(
            [
                .. steps
                    .Split(',')
                    .Select(step =>
                        int.TryParse(step, out var number) ? number : throw new CheatRefusedException($"There is no lesson '{step}'")
                    ),
            ],
            taught
        );

    internal static void SetTutorialsCompleted(List<int> steps, bool isCompleted)
    {
        foreach (var step in steps)
        {
            if (isCompleted)
                Player.CompleteTutorialStep(step);
            else
                Player.ResetTutorialStep(step);
            foreach (var feature in FeatureList.AllFeatures)
                feature.SetTutorialState(User, (TutorialStepId)step, isCompleted);
        }
        User.SaveBoard();
    }
}
