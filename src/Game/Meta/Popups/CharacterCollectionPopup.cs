namespace RibbonRoom;

/// <summary>Shows a card for each character, the newest first. A second tab is for characters of events.</summary>
public sealed class CharacterCollectionPopup : BasePopup, IEventReceiver<HomeScreenEvents.CurrentCharacterChanged>
{
    private const int StoryTabIndex = 0,
        EventTabIndex = 1;

    public SingleTemplateRecyclingList CharacterCardList = null!;

    /// <summary>For each tab, the node that is shown while the tab is selected.</summary>
    public List<Node> SelectedTabHighlights = [];

    /// <summary>Shown on a tab that has no characters yet.</summary>
    public Node EmptyTabPicture = null!;

    private List<CharacterCardListEntry> _storyCards = [];
    private int _selectedTabIndex,
        _currentCharacterLevel;

    public override string GetNameForAnalytics() => "meta_visit_popup";

    public void Initialize()
    {
        _storyCards =
        [
            .. CurrentGame.MainBoardData.MakeoverData.Characters.Select(character => new CharacterCardListEntry(character)).Reverse(),
        ];
        _currentCharacterLevel = CurrentGame.Player!.Meta.MetaLevel;
        ShowTab(StoryTabIndex);
    }

    public void OnStoryTabClicked() => SelectTab(StoryTabIndex);

    public void OnEventTabClicked() => SelectTab(EventTabIndex);

    public void OnEvent(HomeScreenEvents.CurrentCharacterChanged e) => CharacterCardList.ReloadCells();

    private void SelectTab(int tabIndex)
    {
        SoundEffects.PlaySoundOfButtonPress();
        if (tabIndex != _selectedTabIndex)
            ShowTab(tabIndex);
    }

    /// <summary>No event has its own character yet, so the tab for events only shows that more characters will come.</summary>
    private void ShowTab(int tabIndex)
    {
        _selectedTabIndex = tabIndex;
        foreach (var (index, mark) in SelectedTabHighlights.Index())
            mark.SetActive(index == tabIndex);
        CharacterCardList.Initialize([new CharacterCardListEntry(null), .. tabIndex == StoryTabIndex ? _storyCards : []]);
        CharacterCardList.ReloadAndJumpToStart();
        EmptyTabPicture.SetActive(tabIndex == EventTabIndex);
        if (tabIndex == StoryTabIndex)
            CharacterCardList.Scroller.ScrollToRow(CharacterCardList.RowCount - _currentCharacterLevel, -1, centersRow: true);
    }
}

/// <summary>A card of the collection. A card without a character announces that more characters will come.</summary>
public sealed class CharacterCardListEntry(CharacterProfile? character) : RecyclingListRowModel
{
    public CharacterProfile? Character => character;
}
