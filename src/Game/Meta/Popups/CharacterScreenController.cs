namespace VevazAzovaz.Meta;

/// <summary>The collection: a card for each character, the newest on top.</summary>
public sealed class CharacterScreenController : BasePopup,
    IEventReceiver<MetaEvent.MetaLevelUpdate>, IEventReceiver<CanvasEvent.LocaleLanguageChanged>
{
    private const int STORY_TAB_INDEX = 0, EVENT_TAB_INDEX = 1;

    public SingleRecyclingController List = null!;
    public List<Picture> Tabs = [];
    public Sprite ActiveTabSprite = null!, InactiveTabSprite = null!;

    private MetaEntity _metaEntity = null!;

    public override string GetName() => "meta_visit_popup";

    public void Initialize(BoardData boardData, BoardEntity boardEntity)
    {
        _metaEntity = boardEntity.Meta;
        var cards = boardData.MetaData.MetaCharacterList.Select(character => new CollectionCharModel(character)).Reverse();
        List.Initialize([new CollectionCharModel(null), .. cards]);
        List.AddContentData([new CollectionCharModel(null)]);
        TabClick(STORY_TAB_INDEX);
    }

    public void StoryTabClick() => TabClick(STORY_TAB_INDEX);

    public void EventTabClick() => TabClick(EVENT_TAB_INDEX);

    public void TabClick(int tabNumber)
    {
        foreach (var (index, tab) in Tabs.Index()) tab.Sprite = index == tabNumber ? ActiveTabSprite : InactiveTabSprite;
        List.ChangeData(tabNumber);
        List.RefillCells();
        if (tabNumber == STORY_TAB_INDEX) List.Scroller.ScrollCellFromTop(List.TotalCount - _metaEntity.MetaLevel, -1, isCenter: true);
    }

    public void OnEvent(MetaEvent.MetaLevelUpdate e) => List.RefreshCells();

    public void OnEvent(CanvasEvent.LocaleLanguageChanged e) => List.RefreshCells();
}

/// <summary>A card of the collection; without a character it announces more to come.</summary>
public sealed class CollectionCharModel(MetaVisitData? character) : BaseRecycleScrollModel
{
    public MetaVisitData? MetaCharacterData => character;
}
