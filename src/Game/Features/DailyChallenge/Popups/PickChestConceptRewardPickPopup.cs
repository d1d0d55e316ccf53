/*
 * Lets the player trade a box on the board for one of the rewards it offers. Initialize finds the
 * day that the box belongs to and fills the option items, whose taps come back through
 * OnItemSelect. That records the choice and unlocks the pick button, and PickButtonClicked then
 * swaps the box for the reward. Both Initialize and the items' Show subscribe to clicks, so each
 * is meant to run once per popup.
 */
namespace RibbonRoom;

/// <summary>A lamp grants one of its wishes, and is gone.</summary>
public sealed class PickChestConceptRewardPickPopup : BasePopup
{
    public DailyChallengeTheme Look = null!;
    public Picture ChestImage = null!;
    public Label PopupDescriptionText = null!;
    public List<DailyChallengePickOptionItem> PickOptionItemList = [];
    public Button PickButton = null!;

    private ItemController _box = null!;
    private List<DailyChallengeRewardData> _wishes = [];
    /// <summary>
    /// Index into _wishes; -1 until the player has chosen.
    /// </summary>
    private int _chosen = -1;

    public override string GetName() => "pick_chest_concept_reward_pick";

    public void Initialize(ItemController box)
    {
        var data = (BoardItemDailyChallengePickBox)box.Data;
        // The day must still have a handler here; PopupManager passes a test for this along with
        // its request.
        var day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>(data.FeatureID)!;
        (_box, _wishes) = (box, data.GetRewards());
        day.Concept.Dress(Look);
        ChestImage.Sprite = data.Image;
        TitleText!.Text = Text("key_pick_chest_popup_title");
        PopupDescriptionText.Text = Text("key_pick_chest_popup_description");
        PickButton.Node.GetInChildren<Label>()!.Text = Text("key_pick");
        // An option beyond the end of the wishes gets null and hides itself: with two wishes, the
        // third item disappears.
        foreach (var (index, option) in PickOptionItemList.Index())
            option.Show(_wishes.ElementAtOrDefault(index), day.Concept.SpecialChestSprites, () => OnItemSelect(index));
        // Locked until a choice is made, because PickButtonClicked uses _chosen as an index and -1
        // would throw.
        PickButton.Interactable = false;
        PickButton.Clicked += () => PickButtonClicked(day);

        string Text(string key) => Localizer.Instance.GetLocalizedFromDailyChallengeTable(day.ID, key);
    }

    private void OnItemSelect(int index)
    {
        // A second tap on the same option must not play its punch again.
        if (index == _chosen)
            return;
        _chosen = index;
        // Going through all the options also clears the one chosen before.
        foreach (var (place, option) in PickOptionItemList.Index())
            option.SetSelected(place == index);
        PickButton.Interactable = true;
    }

    /// <summary>The lamp leaves the record before the wish enters it; both are saved together.</summary>
    private void PickButtonClicked(DailyChallengeDayHandler day)
    {
        // Without a box on the board there is nothing to trade, so no reward is given.
        if (!_box.IsOnBoard)
            return;
        _box.Board.DestroyItem(_box);
        // The reward is received here, before the popup closes; Show afterwards only presents the
        // payment.
        var payment = day.ReceiveReward(_wishes[_chosen], "");
        ClosePopupClick();
        payment.Show(new() { Ribbon = day.Concept.ShowRibbon });
    }
}

/// <summary>One wish to choose from.</summary>
public sealed class DailyChallengePickOptionItem : Component
{
    public Button SelectButton = null!;
    public BaseRewardImage RewardImage = null!;
    public Node SelectedBackground = null!;

    /// <summary>Tells what is in a chest; a tap anywhere else chooses it.</summary>
    public Button InfoButton = null!;

    public void Show(DailyChallengeRewardData? wish, IReadOnlyDictionary<int, string> chests, Action chosen)
    {
        Node.SetActive(wish != null);
        if (wish == null)
            return;
        RewardImage.Show(wish.ReadAsOne(chests));
        // Asked after RewardImage.Show, so that the answer is about this wish.
        InfoButton.Node.SetActive(RewardImage.HasMore);
        InfoButton.Clicked += RewardImage.InfoController.OnClicked;
        SelectButton.Clicked += chosen;
        SetSelected(false);
    }

    public void SetSelected(bool selected)
    {
        SelectedBackground.SetActive(selected);
        if (selected)
            _ = AnimationLoop.Named("Punch").StartAnim(RewardImage.Node);
    }
}
