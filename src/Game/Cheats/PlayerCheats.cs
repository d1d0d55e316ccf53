/*
 * Holds what the player cheats share, and the cheats that write levels, boosters, single fields,
 * shown popups and tutorials into the save. They reach the save through Player and User, which
 * refuse the cheat while there is no player, so the code behind them needs no null check of its
 * own. SetLessons only parses its text; SetTutorialsCompleted then updates the player's steps and
 * the features together.
 */
using System.Globalization;

namespace RibbonRoom;

/// <summary>Gives the player items and progress for tests.</summary>
public static partial class PlayerCheats
{
    /// <summary>The reason in reports and reward histories for everything that comes from cheats.</summary>
    internal const string CheatReasonForAnalytics = "DP";

    private static PlayerSave Player => CurrentGame.Player ?? throw new CheatRefusedException("There is no player yet");
    private static UserEntity User => Player.User;

    [Cheat("Changes a number or switch in the player's save, such as Gem", NeedsRestart = true)]
    public static void SetPlayer(string field, string value)
    {
        // Finds public fields only, and the name must match in upper and lower case.
        var member = typeof(UserEntity).GetField(field) ?? throw new CheatRefusedException($"The player has no '{field}'");
        try
        {
            // Turns "250" into a number for an int field and "true" into a switch for a bool
            // field. The invariant culture reads "1.5" alike on every machine. Types that cannot
            // be converted from text, such as lists, end in the refusal below.
            member.SetValue(User, Convert.ChangeType(value, member.FieldType, CultureInfo.InvariantCulture));
        }
        catch (Exception failure) when (failure is FormatException or InvalidCastException or OverflowException)
        {
            throw new CheatRefusedException($"{field} cannot be '{value}'");
        }
        User.SavePlayerData();
    }

    [Cheat(
        "Sets the player's level and the number of each booster, and marks the tutorials of the boosters as completed",
        NeedsRestart = true
    )]
    public static void Equip(int level, int boosters)
    {
        User.Level = level;
        ArchiveOverdueItemChains();
        User.UnlockBoostersOfLevel(level);
        // Runs after the unlocking, so that the requested number replaces whatever count that step
        // leaves.
        User.Boosters.ForEach(booster => booster.BoosterCount = boosters);
        foreach (var booster in CurrentGame.MainBoardData.BoosterItemList)
        {
            Player.CompleteTutorialStep(booster.ButtonTutorialStep);
            Player.CompleteTutorialStep(booster.TargetTutorialStep);
        }
        User.SavePlayerData();
    }

    [Cheat("Marks the popups that introduce the energy multiplier and the discovery box as shown, for a player who jumped to a level")]
    public static void SkipIntroductions()
    {
        var handler = CurrentGame.EnergyMultiplier;
        List<int> multipliers = [.. handler.Config?.MultiplierOptions.Select(option => option.Multiplier) ?? []];
        // Each property gets a list of its own, so that a multiplier added to one later does not
        // appear in the other. Without a configuration, both become empty.
        handler.Entity!.LevelUnlockPopupShownMultipliers = [.. multipliers];
        handler.Entity.EnergyUnlockPopupShownMultipliers = [.. multipliers];
        if (User.Level > DiscoveryBoxLevelRange.BoxesConfig.StartLevel)
            User.NewItemBoxEntity.FirstShow = true;
    }

    [Cheat("Marks tutorial steps such as 1,2,125 as completed, or as not completed")]
    public static void SetLessons(string steps, bool taught = true)
    {
        // The list is complete before the call, so "1,x" is refused before step 1 is changed.
        SetTutorialsCompleted([.. steps.Split(',').Select(ParseStep)], taught);

        static int ParseStep(string step) =>
            int.TryParse(step, out var number) ? number : throw new CheatRefusedException($"There is no lesson '{step}'");
    }

    internal static void SetTutorialsCompleted(List<int> steps, bool isCompleted)
    {
        foreach (var step in steps)
        {
            if (isCompleted)
                Player.CompleteTutorialStep(step);
            else
                Player.ResetTutorialStep(step);
            // Nothing here knows which feature a step belongs to, so each feature is told about
            // each step.
            foreach (var feature in FeatureList.AllFeatures)
                feature.SetTutorialCompleted(User, (TutorialStepId)step, isCompleted);
        }
        if (!isCompleted)
            Player.TutorialTopicClosings.Clear();
        User.SavePlayerData();
    }
}
