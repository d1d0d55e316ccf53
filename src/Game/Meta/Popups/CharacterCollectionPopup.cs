namespace RibbonRoom;

/// <summary>Shows a card for each character, the newest first. A second tab is for characters of events.</summary>
public sealed class CharacterCollectionPopup : BasePopup, IEventReceiver<MetaEvents.MetaLevelChanged>
{
    private const int STORY_TAB_INDEX = 0,
        EVENT_TAB_INDEX = 1;

    public SingleTemplateRecyclingList CharacterCardList = null!;

    /// <summary>The mark of each tab that is shown while the tab is selected.</summary>
    public List<Node> SelectedTabHighlights = [];

    /// <summary>Shown on a page that has no cards yet.</summary>
    public Node EmptyPagePicture = null!;

    private List<CharacterCardListEntry> _storyCards = [];
    private int _selectedTabIndex,
        _currentCharacterLevel;

    public override string GetReportedName() => "meta_visit_popup";

    public void Initialize()
    {
        _storyCards =
        [
            .. CurrentGame.MainBoardData.MetaData.Characters.Select(character => new CharacterCardListEntry(character)).Reverse(),
        ];
        _currentCharacterLevel = CurrentGame.Player!.Meta.MetaLevel;
        ShowTab(STORY_TAB_INDEX);
    }

    public void OnStoryTabClicked() => SelectTab(STORY_TAB_INDEX);

    public void OnEventTabClicked() => SelectTab(EVENT_TAB_INDEX);

    public void OnEvent(MetaEvents.MetaLevelChanged e) => CharacterCardList.ReloadCells();

    private void SelectTab(int tabIndex)
    {
        SoundEffects.PlayButtonPress();
        if (tabIndex != _selectedTabIndex)
            ShowTab(tabIndex);
    }

    /// <summary>No event has its own character yet, so the tab for events only shows that more characters will come.</summary>
    private void ShowTab(int tabIndex)
    {
        _selectedTabIndex = tabIndex;
        foreach (var (index, mark) in SelectedTabHighlights.Index())
            mark.SetActive(index == tabIndex);
        CharacterCardList.Initialize([new CharacterCardListEntry(null), .. tabIndex == STORY_TAB_INDEX ? _storyCards : []]);
        CharacterCardList.ReloadFromFirstRow();
        EmptyPagePicture.SetActive(tabIndex == EVENT_TAB_INDEX);
        if (tabIndex == STORY_TAB_INDEX)
            CharacterCardList.Scroller.ScrollToRow(CharacterCardList.RowCount - _currentCharacterLevel, -1, centersRow: true);
    }
}

/// <summary>A card of the collection. If it has no character, it announces more to come.</summary>
public sealed class CharacterCardListEntry(CharacterProfile? character) : RecyclingListRow
{
    public CharacterProfile? Character => character;
}
