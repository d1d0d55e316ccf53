namespace RibbonRoom;

/// <summary>The data of a widget.</summary>
public interface IModel;

/// <summary>The visible part of a widget, with its buttons.</summary>
public interface IView
{
    void SubscribeButtons();
}

/// <summary>The logic of a widget, and the way in to it.</summary>
public interface IPresenter;
