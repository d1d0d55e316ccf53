namespace RibbonRoom;

/// <summary>The collection: a card for each character, the newest on top, and a second page for characters of events.</summary>
public sealed class CharacterScreenController : BasePopup, IEventReceiver<MetaEvent.MetaLevelUpdate>
{
    private const int STORY_TAB_INDEX = 0,
        EVENT_TAB_INDEX = 1;

    public SingleRecyclingController List = null!;

    /// <summary>What marks each tab while it is the open one.</summary>
    public List<Node> SelectedTabs = [];

    /// <summary>What there is to look at where there are no cards yet.</summary>
    public Node Garden = null!;

    private List<CollectionCharModel> _cards = [];
    private int _tab,
        _metaLevel;

    public override string GetName() => "meta_visit_popup";

    public void Initialize()
    {
        _cards = [.. CurrentGame.MainBoard.MetaData.MetaCharacterList.Select(character => new CollectionCharModel(character)).Reverse()];
        _metaLevel = CurrentGame.Player!.Meta.MetaLevel;
        ShowTab(STORY_TAB_INDEX);
    }

    public void StoryTabClick() => TabClick(STORY_TAB_INDEX);

    public void EventTabClick() => TabClick(EVENT_TAB_INDEX);

    public void OnEvent(MetaEvent.MetaLevelUpdate e) => List.RefreshCells();

    private void TabClick(int tab)
    {
        SoundRaiser.RaiseButtonPress();
        if (tab != _tab)
            ShowTab(tab);
    }

    /// <summary>No event has a character of its own yet, so their page only promises some.</summary>
    private void ShowTab(int tab)
    {
        _tab = tab;
        foreach (var (index, mark) in SelectedTabs.Index())
            mark.SetActive(index == tab);
        List.Initialize([new CollectionCharModel(null), .. tab == STORY_TAB_INDEX ? _cards : []]);
        List.RefillCells();
        Garden.SetActive(tab == EVENT_TAB_INDEX);
        if (tab == STORY_TAB_INDEX)
            List.Scroller.ScrollCellFromTop(List.TotalCount - _metaLevel, -1, isCenter: true);
    }
}

/// <summary>A card of the collection; without a character it announces more to come.</summary>
public sealed class CollectionCharModel(MetaVisitData? character) : BaseRecycleScrollModel
{
    public MetaVisitData? MetaCharacterData => character;
}
