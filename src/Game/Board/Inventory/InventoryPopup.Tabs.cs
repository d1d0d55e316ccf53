/*
 * Switches the popup between the regular slots and the spawner tab. InitializeTabs decides at
 * opening whether the tab buttons appear and whether the spawner tab is locked. The click handlers
 * then go through SelectTab, which sets the flag that the cell update, the slot offer and the
 * analytics name read, and adapts the grid to the tab. Spawner cells come from the chain versions
 * allowed on the shelf, for those that are stored or still due to be archived.
 */
namespace RibbonRoom;

public sealed partial class InventoryPopup
{
    public Node TabButtonsParent = null!,
        SpawnerTabDescription = null!,
        SpawnerTabLock = null!;
    public Button RegularTabButton = null!,
        SpawnerTabButton = null!,
        SpawnerTabInfoButton = null!;
    public Sprite ActiveTabSprite = null!,
        InactiveTabSprite = null!;
    public Vector2 RegularCellSize,
        SpawnerCellSize;

    private bool _isSpawnerTabActive;
    private int _spawnerTabUnlockLevel;

    public void OnRegularTabClicked()
    {
        // Without this check, a click on the tab that is already open would reset the scroll
        // position and report another opening.
        if (!_isSpawnerTabActive)
            return;
        SelectTab(false);
        ReportOpened();
    }

    public void OnSpawnerTabClicked()
    {
        // The lock node doubles as the locked state, which InitializeTabs works out from the
        // player's level.
        if (SpawnerTabLock.Active)
        {
            Board.WarningTextPresenter.ShowWithOptions(
                SpawnerTabButton.Node.WorldPosition - new Vector2(0, 0.15f),
                Localizer.GetText("key_unlocksatlevel", _spawnerTabUnlockLevel),
                WarningText.Options.Large
            );
        }
        else if (!_isSpawnerTabActive)
        {
            SelectTab(isSpawnerTab: true);
            Tutorials.SetTargetOfStep(TutorialStepId.ArchiveInfo, SpawnerTabInfoButton.Node);
            Tutorials.NotifyOfStepActionDone(TutorialStepId.ArchiveTab);
            ReportOpened();
        }
    }

    public void OnSpawnerTabInfoClicked()
    {
        Tutorials.NotifyOfStepActionDone(TutorialStepId.ArchiveInfo);
        PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize());
    }

    private void InitializeTabs()
    {
        var versions = CurrentGame.ItemChains.GetArchivableChainVersions();
        TabButtonsParent.SetActive(!Board.IsEventBoard && CurrentGame.ItemChains.IsSpawnerShelfEnabled() && versions.Count > 0);
        // The buttons are also hidden if there are no archivable versions, so this return keeps
        // Min below from throwing on an empty list.
        if (!TabButtonsParent.Active)
            return;
        _spawnerTabUnlockLevel = versions.Min(version => version.ArchivedAtPlayerLevel);
        // Reaching the level is enough: with an unlock level of 12, the tab is locked at 11 and
        // open at 12.
        SpawnerTabLock.SetActive(Board.PlayerSave.User.Level < _spawnerTabUnlockLevel);
        if (Tutorials.LastClosedStep?.Index == TutorialStepId.OpenBagForArchive)
            StartSpawnerTabTutorial().FireAndForget();
    }

    private async Task StartSpawnerTabTutorial()
    {
        // The step targets the tab button, so it is requested only once the popup has finished its
        // opening animation.
        await WaitUntilOpeningAnimationFinished();
        Tutorials.RequestStep(TutorialStepId.ArchiveTab, SpawnerTabButton.Node);
    }

    private void SelectTab(bool isSpawnerTab)
    {
        // The flag and the column count must be set before UpdateCellsOfSelectedTab, which picks
        // the cells to build by the flag and finds the start of each shelf by the columns.
        _isSpawnerTabActive = isSpawnerTab;
        CellsParent.Cell = isSpawnerTab ? SpawnerCellSize : RegularCellSize;
        CellsParent.Columns = isSpawnerTab ? ColumnCount - 1 : ColumnCount;
        SpawnerTabDescription.SetActive(isSpawnerTab);
        UpdateTabButton(RegularTabButton, !isSpawnerTab);
        UpdateTabButton(SpawnerTabButton, isSpawnerTab);
        UpdateCellsOfSelectedTab();
        ScrollArea.StopMovement();
        ScrollArea.ScrollOffset = Vector2.Zero;
    }

    private void UpdateTabButton(Button tab, bool isSelected)
    {
        tab.Node.GetComponent<Picture>()!.Sprite = isSelected ? ActiveTabSprite : InactiveTabSprite;
        tab.Content!.ScaleTo(isSelected ? 1.15f : 1, 0.2f).SetEase(Ease.OutBack);
    }

    private void UpdateSpawnerCells()
    {
        // The index counts skipped versions too. If only versions 0 and 2 need a cell, cells 0 and
        // 2 are shown while cell 1 exists but stays hidden.
        foreach (var (index, version) in CurrentGame.ItemChains.GetChainVersionsAllowedOnSpawnerShelf().Index())
        {
            var storedItem = _inventory.SpawnerItems?.Find(entry => entry.LinkID == version.VersionId)?.ItemEntity;
            var needsCell = storedItem != null || WillPlayerArchiveSpawner(version);
            if (!needsCell)
                continue;
            var spawnerLevels = CurrentGame.MainBoardData.FindItems(version.SpawnerSetId);
            // The last entry is passed on as the highest level, so this relies on the list being
            // in ascending order. Without any entries the version gets no cell.
            if (spawnerLevels is { Count: > 0 })
                ShowInventoryCell(index).InitializeSpawnerSlot(storedItem, highestLevelSpawner: spawnerLevels[^1], version, index);
        }
    }

    /// <summary>Returns true if the player already has this version of the spawner and a newer one will replace it.</summary>
    private bool WillPlayerArchiveSpawner(ItemChainVersion version)
    {
        // The first version of a chain counts as unlocked at any player level.
        var isUnlocked = version.VersionIndex == 0 || Board.PlayerSave.User.Level >= version.UnlockedAtPlayerLevel;
        // The newest version has no successor, so it gets a cell only if a spawner of that version
        // is already stored.
        var nextVersion = CurrentGame.ItemChains.GetChainVersion(new(version.ChainIndex, version.VersionIndex + 1));
        return isUnlocked && nextVersion != null;
    }
}
