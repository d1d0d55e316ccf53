namespace VevazAzovaz.Meta;

/// <summary>The collection: a card for each character, the newest on top.</summary>
public sealed class CharacterScreenController
    : BasePopup,
        IEventReceiver<MetaEvent.MetaLevelUpdate>,
        IEventReceiver<CanvasEvent.LocaleLanguageChanged>
{
    public SingleRecyclingController List = null!;

    public override string GetName() => "meta_visit_popup";

    public void Initialize(BoardData boardData, BoardEntity boardEntity)
    {
        var cards = boardData.MetaData.MetaCharacterList.Select(character => new CollectionCharModel(character)).Reverse();
        List.Initialize([new CollectionCharModel(null), .. cards]);
        List.RefillCells();
        List.Scroller.ScrollCellFromTop(List.TotalCount - boardEntity.Meta.MetaLevel, -1, isCenter: true);
    }

    public void OnEvent(MetaEvent.MetaLevelUpdate e) => List.RefreshCells();

    public void OnEvent(CanvasEvent.LocaleLanguageChanged e) => List.RefreshCells();
}

/// <summary>A card of the collection; without a character it announces more to come.</summary>
public sealed class CollectionCharModel(MetaVisitData? character) : BaseRecycleScrollModel
{
    public MetaVisitData? MetaCharacterData => character;
}
