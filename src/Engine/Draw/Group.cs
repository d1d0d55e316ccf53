namespace Engine;

/// <summary>Fades or silences a node with all below it.</summary>
public sealed class Group : Component
{
    public float Alpha { get; set; } = 1;

    /// <summary>Off, buttons still catch the pointer but do nothing.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>Off, the pointer goes through to what lies behind.</summary>
    public bool BlocksPointer { get; set; } = true;

    public Tween Fade(float to, float seconds) => Tween.AnimateValue(() => Alpha, alpha => Alpha = alpha, to, seconds, Node, this);
}
