/*
 * Keeps the price and badge of the makeover button in line with the player's coins and meta
 * progress. The board event delivers the two objects that UpdateUI reads; until then, UpdateUI
 * returns without touching the nodes. Nothing here watches the coins, so a caller has to run
 * UpdateUI after they change.
 */
namespace RibbonRoom;

/// <summary>The makeover button: shows the next price, and a badge when there is something to do.</summary>
public class MetaTaskButtonController : BaseSubscriber, IEventReceiver<BoardEvent.InitializeBoard>
{
    public Node TasksButtonHolder = null!;
    public Button TaskButton = null!;
    public Node MetaTaskIndicatorContainer = null!;
    public AnimationLoop EpisodeCountLoop = null!;
    public Node NewCharacterButtonParticle = null!;
    public Node Price = null!;
    public Label PriceText = null!;

    private BoardEntity? _boardEntity;
    private MetaData _metaData = null!;

    public void SetNewCharacterButtonParticle(bool state) => NewCharacterButtonParticle.SetActive(state);

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        (_boardEntity, _metaData) = (e.BoardEntity, e.MetaData);
        UpdateUI();
    }

    public void UpdateUI()
    {
        if (_boardEntity is not { Meta: var meta })
            return;
        // Null while a new character waits, and also when there is no active task, because MinBy
        // returns null for an empty list. Both cases hide the price.
        var cheapest = meta.WaitingNewCharacter ? null : _metaData.GetActiveMetaTaskItems(meta).MinBy(task => task.CoinAmount);
        // A missing task compares as false, so it shows no badge. With 300 coins, a cheapest task
        // of 300 shows it and one of 301 doesn't.
        MetaTaskIndicatorContainer.SetActive(
            meta.WaitingNewCharacter ? _metaData.MetaCharacterList.Count != meta.MetaLevel : cheapest?.CoinAmount <= _boardEntity.User.Coin
        );
        Price.SetActive(cheapest != null);
        if (cheapest != null)
            PriceText.Text = cheapest.CoinAmount.ToString();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        TaskButton.Clicked += () => MetaTasksPopup.Open();
        EpisodeCountLoop.StartAnim(MetaTaskIndicatorContainer);
    }
}
