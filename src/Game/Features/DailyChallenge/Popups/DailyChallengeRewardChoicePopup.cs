/*
 * Swaps a box on the board for one of the rewards listed in its item data. Initialize hands each
 * option view the reward at the same index, and a tap on an option stores that index and enables
 * the pick button. Picking changes the save first, then removes the box from view, closes the
 * popup and shows the reward.
 */
namespace RibbonRoom;

/// <summary>Lets the player choose one of the rewards of a box on the board.</summary>
public sealed class DailyChallengeRewardChoicePopup : BasePopup
{
    public DailyChallengeThemedViewParts Theme = null!;
    public Picture ChestImage = null!;
    public Label PopupDescriptionText = null!;
    public List<DailyChallengeRewardOption> RewardOptions = [];
    public Button PickButton = null!;

    private ItemController _rewardBox = null!;
    private List<DailyChallengeRewardData> _rewardsToChooseFrom = [];
    /// <summary>
    /// -1 stands for no choice yet. The pick button stays disabled until a tap replaces it, because
    /// the value is used unchecked as a list index.
    /// </summary>
    private int _chosenRewardIndex = -1;

    public override string GetNameForAnalytics() => "pick_chest_concept_reward_pick";

    public void Initialize(ItemController rewardBox)
    {
        // The box must carry this type of item data, otherwise the cast throws.
        var data = (DailyChallengePickBoxBoardItem)rewardBox.Data;
        var day = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>(data.FeatureID)!;
        _rewardBox = rewardBox;
        _rewardsToChooseFrom = data.GetRewards();
        day.Content.ApplyTheme(Theme);
        ChestImage.Sprite = data.Image;
        TitleText!.Text = Text("key_pick_chest_popup_title");
        PopupDescriptionText.Text = Text("key_pick_chest_popup_description");
        PickButton.Node.GetComponentInChildren<Label>()!.Text = Text("key_pick");
        // Options beyond the end of the list get null and hide themselves: with two rewards, the
        // option at index 2 disappears. There must be at least as many options as rewards for each
        // to be offered.
        foreach (var (index, option) in RewardOptions.Index())
            option.ShowReward(_rewardsToChooseFrom.ElementAtOrDefault(index), day.Content.SpecialChestSprites, () =>
                OnOptionClicked(index)
            );
        PickButton.Interactable = false;
        PickButton.Clicked += () => OnPickClicked(day);

        string Text(string key) => Localizer.Instance.GetLocalizedStringFromDailyChallengeTable(day.ID, key);
    }

    private void OnOptionClicked(int optionIndex)
    {
        // A second tap on the chosen option would only replay its punch animation.
        if (optionIndex == _chosenRewardIndex)
            return;
        _chosenRewardIndex = optionIndex;
        // Every option is updated, which clears the earlier choice and leaves one selected.
        foreach (var (place, option) in RewardOptions.Index())
            option.SetSelected(place == optionIndex);
        PickButton.Interactable = true;
    }

    /// <summary>Replaces the box by the reward in the save, and then shows it.</summary>
    private void OnPickClicked(DailyChallengeDayHandler day)
    {
        // The box can have left the board since the popup was opened, and then it must not pay
        // out.
        if (!_rewardBox.IsOnBoard)
            return;
        // Removal and grant belong to the same save change, so that neither is kept without the
        // other.
        var grantedRewards = CurrentGame.ChangeSaveOrRestore(() =>
        {
            _rewardBox.GetBoardPosition().SavedPosition.RemoveItemAndItemUnderCloud();
            return day.GrantReward(_rewardsToChooseFrom[_chosenRewardIndex], "");
        });
        _rewardBox.Board.Placer.ShowItemRemoval(_rewardBox);
        OnCloseClicked();
        grantedRewards.ShowThenFly(new() { RibbonColor = day.Content.ShowRibbon });
    }
}

/// <summary>One of the rewards that the player can choose.</summary>
public sealed class DailyChallengeRewardOption : Component
{
    public Button SelectButton = null!;
    public RewardView RewardImage = null!;
    public Node SelectedBackground = null!;

    /// <summary>The button that shows the contents of a chest. A tap anywhere else selects the reward.</summary>
    public Button InfoButton = null!;

    /// <summary>
    /// Meant to be called once per option: the click handlers are added, not replaced, so a second
    /// call would run them twice per click.
    /// </summary>
    public void ShowReward(DailyChallengeRewardData? reward, IReadOnlyDictionary<int, string> chestPicturesById, Action onChosen)
    {
        Node.SetActive(reward != null);
        if (reward == null)
            return;
        RewardImage.ShowReward(reward.CombineRewardsIntoSingleEntry(chestPicturesById));
        // HasTooltip depends on the reward that was just shown, so this has to follow ShowReward.
        InfoButton.Node.SetActive(RewardImage.HasTooltip);
        InfoButton.Clicked += RewardImage.TooltipOpener.OnClicked;
        SelectButton.Clicked += onChosen;
        SetSelected(false);
    }

    public void SetSelected(bool isSelected)
    {
        SelectedBackground.SetActive(isSelected);
        // Only the newly chosen option bounces. Deselecting just hides the background.
        if (isSelected)
            _ = AnimationPreset.GetByName("Punch").StartAnimation(RewardImage.Node);
    }
}
