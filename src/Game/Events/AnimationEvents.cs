/*
 * Declares event bus signals without data: receivers learn only that they occurred.
 */
namespace RibbonRoom;

/// <summary>Events about flying rewards.</summary>
public static partial class AnimationEvents
{
    public record struct CurrencyPiecesLaunched : IEvent;

    public record struct CompleteRewardAnimation : IEvent;
}
