namespace RibbonRoom;

/// <summary>
/// Reveals the culprit after the player has completed the last wall of the Guess Who event. The culprit is always the same.
/// </summary>
public sealed class GuessWhoEndScreen : Component
{
    public Group FadeGroup = null!;
    public Label CaseSolvedHeaderText = null!;
    public Label CaseSolvedText = null!;

    public void OpenScreen(RecurringEventHandlerBase handler)
    {
        CaseSolvedHeaderText.Text = handler.GetEventText("key_end_screen_info_header");
        CaseSolvedText.Text = handler.GetEventText("key_end_screen_info");
        Node.SetActive(true);
        FadeGroup.Alpha = 0;
        FadeGroup.Fade(1, 0.6f).SetEase(Ease.OutCubic);
        VisualEffects.Play("ConfettiRain", Node.WorldPosition, Node);
    }

    public void OnCloseButtonClicked() => Node.GetComponentInParents<BasePopup>()!.OnCloseClicked();
}
