/*
 * Runs the start of the main board as one fixed sequence in StartBoard. The task table is set and
 * the save is migrated before BoardLoader builds the board, and currency counters and energy
 * follow before the board opens. Sorting won items, downloading the next character and removing
 * unused content come last. An exception in any of these steps, except a cancellation, ends in a
 * restart with an older save or an offer of support.
 */
namespace RibbonRoom;

/// <summary>Starts the main board: updates an old save, builds the board from it, and then starts what needs the board.</summary>
public sealed class MainBoardStarter(BoardSession session, BoardLoader boardLoader)
{
    /// <summary>If loading fails, restarts the app with an older save or shows the support dialog.</summary>
    public async Task StartBoard()
    {
        try
        {
            ReportBoardLoadingStep(StartupStepState.Start);
            // Changes the item data before the board is built from it.
            UseNewItemImagesForFirstSpecialTask();
            session.BoardData.MakeoverData.SetTaskTable(CurrentGame.Balance.MakeoverTasksConfig.MainMetaTaskData);
            MigrateSaveAndLoadTasks();
            await boardLoader.BuildBoard();
            InitializeCurrencyCountersAndEnergy();
            boardLoader.OpenBoard();
            ReportBoardLoadingStep(StartupStepState.Finish);

            session.User.SortWonItemsByType();
            GameRoot.Instance.CharacterContent.DownloadNextCharacter();
            GameRoot.Instance.UnusedContentRemover.RemoveUnusedContent();
            if (Installation.IsTester())
                LogMissingItemTranslations();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
            GameRoot.Instance.GameRestart.RestartWithOlderSaveOrOfferSupport();
        }
    }

    private void MigrateSaveAndLoadTasks()
    {
        // The same migration object is used twice: MigrateSave runs before the tasks are loaded,
        // and the makeover tasks are completed after that.
        var migration = new OldSaveMigration(session.PlayerSave, session.BoardData, session.LevelTable);
        migration.MigrateSave(CurrentGame.ItemChains);
        session.LoadTasks();
        session.LevelTable.SaveChestOfCurrentLevel(session.User);
        // The result may be null, in which case nothing is shown. Otherwise the display waits for
        // an idle player without holding up the board's start.
        migration
            .CompleteMakeoverTasksOfFinishedCharacter(MakeoverRewardHandler.GrantRewardsOfUnreachableTasks)
            ?.ShowWhenPlayerIsIdle(new())
            .FireAndForget();
    }

    private void InitializeCurrencyCountersAndEnergy()
    {
        CurrentGame.CurrencyCounters!.Initialize(session.PlayerSave);
        CurrentGame.EnergyRefill.GrantOfflineEnergy(session.PlayerSave, isBoardInit: true);
        CurrentGame.EnergyRefill.ResumeUnlimitedEnergy();
    }

    private void UseNewItemImagesForFirstSpecialTask()
    {
        // A negative result means that the installed version is lower than the minimum; an equal
        // version already gets the new images.
        var isOldInstallation =
            GeneralUtils.CompareAppVersions(Installation.GetInstallVersion(), SpecialTaskData.MinInstallVersionForNewImages) < 0;
        if (isOldInstallation)
            return;
        var specialTask = session.BoardData.StoryData?.GetSpecialTaskData(1);
        if (specialTask == null)
            return;
        var images = specialTask.UI;
        var items = session.BoardData.GetItemSet(specialTask.ItemSet)?.Items;
        // A missing item set gives null, which also counts as unequal. Without this check, Zip
        // would stop at the shorter list and leave the set with a mixture of old and new images.
        if (items?.Count != images.ItemImagesTask1Override.Count)
            return;
        // Pairs items and names by position, so the override list has to follow the order of the
        // item set.
        foreach (var (item, imageName) in items.Zip(images.ItemImagesTask1Override))
            item.Image = Sprite.Get(imageName);
        images.GoalImage = images.GoalImageTask1Override;
    }

    /// <summary>Requests the name of every item and item set, because the localizer then logs missing translations.</summary>
    private void LogMissingItemTranslations()
    {
        foreach (var set in session.BoardData.GetAllItemSets())
        {
            Localizer.Instance.GetItemSetName(set);
            foreach (var item in set.Items)
                Localizer.Instance.GetItemName(item);
        }
    }

    private static void ReportBoardLoadingStep(StartupStepState state) =>
        GameRoot.Instance.StartupStepReporter.SetStepState(StartupStep.BoardInit, state);
}
