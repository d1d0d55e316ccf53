/*
 * Initialize must run first, since it sets the picture and number that the two faces use.
 * PlayEvidenceFoundAnimation later only switches from number and question mark to picture and
 * check mark.
 */
namespace RibbonRoom;

/// <summary>A card that hides a clue. It turns over when the player has completed the wall to which the clue belongs.</summary>
public sealed class GuessWhoEvidenceCard : Component
{
    public Picture EvidencePicture = null!;
    public Node QuestionMark = null!;
    public Label WallNumberText = null!;
    public Node CheckMark = null!;

    public int WallNumber { get; private set; }

    public void Initialize(int wallNumber, Sprite? evidenceSprite, bool isFound)
    {
        WallNumber = wallNumber;
        EvidencePicture.Sprite = evidenceSprite;
        WallNumberText.Text = $"{wallNumber}";
        UpdateEvidenceCard(isFound);
    }

    public async Task PlayEvidenceFoundAnimation()
    {
        // Waiting for the width to reach 0 matters, because the face would otherwise change in
        // full view.
        await Node.ScaleTo(new Vector2(0, 1.15f), 0.18f).SetEase(Ease.InQuad).WaitForEnd(DestroyToken);
        UpdateEvidenceCard(isFound: true);
        SoundEffects.Play(SoundController.Sounds.CardOpen);
        VisualEffects.Play("CollectSparks", Node.WorldPosition);
        await Node.ScaleTo(Vector2.One, 0.3f).SetEase(Ease.OutBack).WaitForEnd(DestroyToken);
        // Together with the 0.18 and 0.3 seconds of turning, an awaiting caller continues after
        // about 0.78 seconds.
        await Async.Delay(0.3f, DestroyToken);
    }

    private void UpdateEvidenceCard(bool isFound)
    {
        EvidencePicture.Node.SetActive(isFound);
        QuestionMark.SetActive(!isFound);
        CheckMark.SetActive(isFound);
        WallNumberText.Node.SetActive(!isFound);
    }
}
